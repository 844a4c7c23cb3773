import { crearEmisor, type Emisor, useEmisor } from './emisor';

/** A value on this phone that screens follow. */
export type Ajuste<T> = { leer: () => T; fijar: (valor: T) => void; cambio: Emisor };

const olvido = crearEmisor();

/** The phone has been emptied. What its settings still hold in memory goes too. */
export const olvidarAjustes = (): void => olvido.emitir();

/** Reads the store once, not at every drawing: a list has dozens of icons, and each of them asks for its style. */
export function crearAjuste<T>(leer: () => T, guardar: (valor: T) => void): Ajuste<T> {
  const cambio = crearEmisor();
  let leido: { valor: T } | null = null;
  const poner = (nuevo: typeof leido) => {
    leido = nuevo;
    cambio.emitir();
  };
  olvido.suscribir(() => poner(null));
  return {
    leer: () => (leido ??= { valor: leer() }).valor,
    fijar(valor) {
      guardar(valor);
      poner({ valor });
    },
    cambio,
  };
}

export const useAjuste = <T>({ leer, cambio }: Ajuste<T>): T => useEmisor(cambio, leer);
