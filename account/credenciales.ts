import { useEffect, useEffectEvent } from 'react';
import { useAhora } from '@/core/ahora';
import { crearEmisor, useEmisor } from '@/core/emisor';

/** What somebody needs to sign in for the first time. */
export type Credencial = Readonly<{
  nombre: string;
  usuario: string;
  email?: string;
  password: string;
  /** Whose it is, when it is a student's. */
  alumno?: string;
  /** This account could not be made: there is nothing but the name. */
  error?: string;
}>;

export type LoteCredenciales = Readonly<{ titulo: string; lista: readonly Credencial[]; t: number }>;

const MINUTO = 60_000;
const DURACION = 10 * MINUTO;

/** In memory only: nobody can read a password again later, neither here nor on the server. */
let lote: LoteCredenciales | null = null;
const cambio = crearEmisor();

export function guardarCredenciales(
  titulo: string,
  lista: readonly Credencial[],
  ahora = Date.now(),
): LoteCredenciales {
  const nuevo = { titulo, lista, t: ahora };
  lote = nuevo;
  cambio.emitir();
  return nuevo;
}

export function olvidarCredenciales(): void {
  lote = null;
  cambio.emitir();
}

/** The last passwords handed out, for ten minutes. `alumno`: only when this student's is among them. */
export function credencialesRecientes(
  ahora = Date.now(),
  alumno?: string,
): (LoteCredenciales & { restanteMin: number }) | null {
  const quedan = lote ? Math.min(DURACION, lote.t + DURACION - ahora) : -1;
  if (quedan < 0) lote = null;
  if (alumno && !lote?.lista.some((credencial) => credencial.alumno === alumno)) return null;
  return lote && { ...lote, restanteMin: Math.max(1, Math.ceil(quedan / MINUTO)) };
}

/** The same for a screen, which may be open while they are made. */
export function useCredencialesRecientes(alumno?: string) {
  'use no memo'; // nothing tells the compiler that the answer changes with the batch
  useEmisor(cambio, () => lote);
  return credencialesRecientes(useAhora(), alumno);
}

/** For lists of people: passwords are handed out, also by a form that was left while it worked. */
export function useAlDarCredenciales(hacer: () => void): void {
  const alDarlas = useEffectEvent(hacer);
  useEffect(() => cambio.suscribir(() => lote && alDarlas()), []);
}

/** The message that people send on. */
export function textoCredenciales(lista: readonly Credencial[]): string {
  const bloques = lista
    .filter(({ error }) => !error)
    .map(({ nombre, usuario, email, password }) =>
      [nombre, `Usuario: ${usuario}`, ...(email ? [`Email: ${email}`] : []), `Contraseña: ${password}`].join('\n'),
    );
  return `Acceso a Velmora\n\n${bloques.join('\n\n')}`;
}
