import { type ReactNode } from 'react';
import { type ViewProps } from 'react-native';
import { crearEmisor, useEmisor } from '@/core/emisor';

const cambio = crearEmisor();
let elemento: ReactNode = null;

/** Lays something over all that the app shows, windows too, or takes it away again. The app's lock does this. */
export function cubrir(cubierta: ReactNode): void {
  if (cubierta === elemento) return;
  elemento = cubierta;
  cambio.emitir();
}

/** For whatever fills the screen: draws it as its last layer, and gives what lies below `TAPADO`. */
export const useCubierta = (): ReactNode => useEmisor(cambio, () => elemento);

/** Neither a screen reader nor, in the browser, a finger or a keyboard reaches what has these. */
export const TAPADO = { 'aria-hidden': true, inert: true } as ViewProps;
