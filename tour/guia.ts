import { kv } from '@/core/kv';
import { daClase, esJefe, type PerfilUsuario } from '@/core/perfil';
import { type Guia } from './paso';

/** Null: nothing is explained to this person. */
export function guiaDe(yo: PerfilUsuario): Guia | null {
  if (yo.rol === 'alumno') return 'alumno';
  if (daClase(yo)) return esJefe(yo) ? 'jefeClase' : 'profesor';
  return esJefe(yo) ? 'jefe' : null;
}

// Stays on the phone after a sign-out. Who gets another guide has not seen that one.
const claveDe = (guia: Guia, usuario: string) => `tutorial:${guia}:${usuario}`;

export const visto = (guia: Guia, usuario: string): boolean => kv.leer(claveDe(guia, usuario)) === '1';
export const marcarVisto = (guia: Guia, usuario: string): boolean => kv.escribir(claveDe(guia, usuario), '1');
