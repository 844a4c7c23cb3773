import { useState, useSyncExternalStore } from 'react';

const PASO = 30_000;

const cadaPaso = (mirar: () => void) => {
  const tic = setInterval(mirar, PASO);
  return () => clearInterval(tic);
};
const paso = () => Math.floor(Date.now() / PASO) * PASO;

/** The time to the half minute, for a screen that says on which day, how long or whether still. */
export const useAhora = (): number => useSyncExternalStore(cadaPaso, paso);

/** The day that a screen shows, and how to choose one. What was left on today shows today, whichever that is by then. */
export function useDia(hoy: number): [dia: number, irA: (dia: number) => void] {
  const [elegido, elegir] = useState<number | null>(null);
  if (elegido === hoy) elegir(null);
  return [elegido ?? hoy, elegir];
}
