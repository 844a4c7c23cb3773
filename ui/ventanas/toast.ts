import { Animated } from 'react-native';
import { crearEmisor, useEmisor } from '@/core/emisor';
import { dibujo } from '@/device/dibujo';
import { vibrar } from '@/ui/botones/vibrar';

export type TipoToast = 'ok' | 'aviso' | 'error';
export type Mensaje = { texto: string; tipo: TipoToast };

const cambio = crearEmisor();
const useNativeDriver = dibujo.animacionNativa;
let mostrado: Mensaje | null = null;
let retirada: ReturnType<typeof setTimeout> | undefined;

/** From 0, hidden, to 1, shown. */
export const presencia = new Animated.Value(0);

/** A short notice that needs no answer. The latest one replaces whatever is shown. */
export function toast(texto: string, tipo: TipoToast = 'ok'): void {
  poner({ texto, tipo });
  vibrar(tipo === 'ok' ? 'exito' : 'aviso');
  Animated.spring(presencia, { toValue: 1, speed: 18, bounciness: 6, useNativeDriver }).start();
  clearTimeout(retirada);
  retirada = setTimeout(retirar, tipo === 'ok' ? 2000 : 3200);
}

/** Tells how a change went: what kept it from being made, or that it is. Answers whether it is. */
export function decirHecho(fallo: string | null, hecho: string): boolean {
  toast(fallo ?? hecho, fallo === null ? 'ok' : 'error');
  return fallo === null;
}

function retirar() {
  Animated.timing(presencia, { toValue: 0, duration: 220, useNativeDriver }).start(({ finished }) => {
    // A new notice that comes during the fade interrupts it, and stays.
    if (finished) poner(null);
  });
}

function poner(mensaje: Mensaje | null) {
  mostrado = mensaje;
  cambio.emitir();
}

export function useToast(): Mensaje | null {
  return useEmisor(cambio, () => mostrado);
}
