import { useEffect } from 'react';
import { crearEmisor, useEmisor } from '@/core/emisor';

const cambio = crearEmisor();
/** The windows that are open above the app, the topmost last. */
let abiertas: readonly string[] = [];

function poner(lista: readonly string[]) {
  abiertas = lista;
  cambio.emitir();
}

/** Keeps a window in the list while it is open. */
export function useCapa(id: string, abierta: boolean): void {
  useEffect(() => {
    if (!abierta) return;
    poner([...abiertas, id]);
    return () => poner(abiertas.filter((otra) => otra !== id));
  }, [id, abierta]);
}

/** The topmost window; null is the app itself. */
export function useCapaSuperior(): string | null {
  return useEmisor(cambio, () => abiertas.at(-1) ?? null);
}
