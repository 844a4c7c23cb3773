import { useState } from 'react';
import { type TipoFalta } from '@/catalogue/tipos';

type Paso<T> = Readonly<{
  /** What the sheet is open for. */
  apertura: string | null;
  /** The block being looked at, "otra" for a fault in words, null for all blocks. */
  k: string | null;
  texto: string;
  /** The fault whose criterion is open. */
  ficha: T | null;
}>;

/** Where a fault sheet is. It begins anew, at the block `k`, whenever it is opened for something else. */
export function usePaso<T extends TipoFalta = TipoFalta>(apertura: string | null, k: string | null = null) {
  const inicial = { apertura, k, texto: '', ficha: null };
  const [paso, poner] = useState<Paso<T>>(inicial);
  if (paso.apertura !== apertura) poner(inicial);
  return {
    paso,
    ir: (a: string | null) => poner({ ...inicial, k: a }),
    escribir: (texto: string) => poner({ ...paso, texto }),
    abrirFicha: (ficha: T | null) => poner({ ...paso, ficha }),
  };
}
