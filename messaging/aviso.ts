import { type AvisoMensaje } from '@/core/chat';
import { type Datos } from '@/device/tipos';

/** The conversation that somebody is looking at. */
let abierta: { alumno: string; otro: string } | null = null;

/** Gives back the function that ends it, unless another conversation has taken its place by then. */
export function marcarChatAbierto(alumno: string, otro: string): () => void {
  const esta = { alumno, otro };
  abierta = esta;
  return () => {
    if (abierta === esta) abierta = null;
  };
}

/**
 * Who shows a notice that arrives while the app is in front: nobody, the app itself, or the phone's system, which is
 * called "ios" on every phone.
 */
export type Presentado = { tipo: 'nada' } | { tipo: 'ios' } | { tipo: 'propio'; aviso: AvisoMensaje };

/** `texto` is the notice's own, which is the message only when something has already opened it. */
export function queAviso({ tipo, de, al, nombre, descifrado }: Datos, texto: string): Presentado {
  if (tipo !== 'mensaje' || !esTexto(de) || !esTexto(al)) return { tipo: 'ios' };
  if (abierta?.alumno === al && abierta.otro === de) return { tipo: 'nada' };
  if (descifrado !== true || !esTexto(nombre) || !texto) return { tipo: 'ios' };
  return { tipo: 'propio', aviso: { de, al, nombre, texto } };
}

const esTexto = (dato: unknown): dato is string => typeof dato === 'string' && dato !== '';
