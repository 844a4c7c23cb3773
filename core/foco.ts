import { useEffect, useEffectEvent } from 'react';
import { useIsFocused, useNavigation } from 'expo-router';
import { type Carga } from './carga';
import { type Memoria, useMemoria } from './memoria';

/** Runs each time somebody comes back to this screen, from another tab or from a screen above it. */
export function useAlVolver(hacer: () => void): void {
  const navegacion = useNavigation();
  const volver = useEffectEvent(hacer);
  useEffect(() => {
    let fuera = false; // the first opening counts as coming into focus too
    const alSalir = navegacion.addListener('blur', () => {
      fuera = true;
    });
    const alEntrar = navegacion.addListener('focus', () => {
      if (fuera) volver();
      fuera = false;
    });
    return () => {
      alSalir();
      alEntrar();
    };
  }, [navegacion]);
}

const MINUTO = 60_000;

/**
 * For what changes all the time: runs on each return to this screen, and every minute while it is in front. `alVolver`
 * is for who has more to catch up with after a while elsewhere.
 */
export function useAlDia(hacer: () => void, alVolver = hacer): void {
  const alFrente = useIsFocused();
  const renovar = useEffectEvent(hacer);
  useAlVolver(alVolver);
  useEffect(() => {
    if (!alFrente) return;
    const tic = setInterval(() => renovar(), MINUTO);
    return () => clearInterval(tic);
  }, [alFrente]);
}

/** Shows what was last heard, and asks again each time somebody comes back to the screen. */
export function useFresco<T>(memoria: Memoria<T>, id: string): Omit<Carga<T>, 'datos'> & { datos: T | undefined } {
  const carga = useMemoria(memoria, id);
  useAlVolver(carga.recargar);
  return carga;
}
