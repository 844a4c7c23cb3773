/**
 * What other rooms keep of the person who is signed in. Each of them says at start-up how to get rid of it; when and in
 * which order that happens stands in `borrado.ts`. The app's entry loads this module, so it imports nothing.
 */
export type Resto = 'grabacion' | 'nombresChat' | 'trazas' | 'chat';

/** Is told whose data leaves the phone, if anybody knows. It should load its module only now. */
export type Limpieza = (usuario: string | null) => unknown;

const limpiezas = new Map<Resto, Limpieza>();

export function alBorrar(resto: Resto, limpieza: Limpieza): void {
  limpiezas.set(resto, limpieza);
}

export const limpiezaDe = (resto: Resto): Limpieza | undefined => limpiezas.get(resto);
