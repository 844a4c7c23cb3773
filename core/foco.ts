import { useEffect, useEffectEvent } from 'react';
import { useNavigation } from 'expo-router';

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
