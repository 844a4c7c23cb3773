import { useSyncExternalStore } from 'react';

const PASO = 30_000;

const cadaPaso = (mirar: () => void) => {
  const tic = setInterval(mirar, PASO);
  return () => clearInterval(tic);
};
const paso = () => Math.floor(Date.now() / PASO) * PASO;

/** The time to the half minute, for a screen that says on which day, how long or whether still. */
export const useAhora = (): number => useSyncExternalStore(cadaPaso, paso);
