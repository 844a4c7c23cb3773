import { useEffect, useRef } from 'react';

/** Returns a function that tells whether the screen is still open, to be asked after something that takes time. */
export function useAbierta(): () => boolean {
  const abierta = useRef(true);
  useEffect(() => {
    abierta.current = true;
    return () => {
      abierta.current = false;
    };
  }, []);
  return () => abierta.current;
}
