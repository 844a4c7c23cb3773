/** A row on its way from one place of a list to another. */
export type Arrastre = Readonly<{ desde: number; hasta: number }>;

/** The place that a row has been carried to. At half the way it is the next one down. */
export const destinoDe = (desde: number, recorrido: number, alto: number, filas: number): number =>
  Math.max(0, Math.min(filas - 1, desde + Math.round(recorrido / alto)));

/** Where a row stands meanwhile: the others make room. */
export function puestoDe(i: number, { desde, hasta }: Arrastre): number {
  if (i === desde) return hasta;
  if (i > desde && i <= hasta) return i - 1;
  return i < desde && i >= hasta ? i + 1 : i;
}
