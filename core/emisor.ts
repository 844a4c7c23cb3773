import { useSyncExternalStore } from 'react';

export type Emisor<T = void> = {
  /** Gives back the function that ends the subscription. */
  suscribir(oyente: (valor: T) => void): () => void;
  /** Calls every listener before it returns. */
  emitir(valor: T): void;
};

export function crearEmisor<T = void>(): Emisor<T> {
  const oyentes = new Set<(valor: T) => void>();
  return {
    suscribir(oyente) {
      oyentes.add(oyente);
      return () => {
        oyentes.delete(oyente);
      };
    },
    emitir(valor) {
      // A copy: who subscribes or leaves while the news goes round changes nothing for the others.
      for (const oyente of [...oyentes]) oyente(valor);
    },
  };
}

/**
 * Follows a store in a screen. `foto` is its snapshot: it must answer with the very same object until the store
 * changes, or the screen renders for ever.
 */
export function useEmisor<T, V>(emisor: Emisor<T>, foto: () => V): V {
  return useSyncExternalStore(emisor.suscribir, foto, foto);
}
