// Faults in time and on the map.
import { type Falta } from '@/core/registros';
import { type Punto } from '@/device/tipos';

/** Of a fault noted before the first position, and of all those of the closed track. */
export const SIN_LUGAR: Readonly<Punto> = { lat: 0, lng: 0 };

export const sinLugar = ({ lat, lng }: Readonly<Punto>): boolean => lat === 0 && lng === 0;

/**
 * Puts faults without a place where the car was `margen` ms before they were noted. The very same list comes back when
 * there was nothing to place.
 */
export function colocarSinLugar(
  faltas: readonly Falta[],
  traza: readonly Readonly<Punto & { t: number }>[],
  margen = 0,
): readonly Falta[] {
  const ultimo = traza.at(-1);
  if (!ultimo || !faltas.some(sinLugar)) return faltas;
  return faltas.map((falta) => {
    if (!sinLugar(falta)) return falta;
    const { lat, lng } = traza.find(({ t }) => t >= falta.t - margen) ?? ultimo;
    return { ...falta, lat, lng };
  });
}

/** The indices of the faults in the order in which they happened. */
export const ordenDeFaltas = (faltas: readonly Pick<Falta, 't'>[]): number[] =>
  faltas
    .map(({ t }, i) => ({ t, i }))
    .sort((a, b) => a.t - b.t)
    .map(({ i }) => i);

const HUECO_TIRA = 4;

/** Between the bars of a strip that shows one bar per fault: many faults leave no room for gaps. */
export const huecoTira = (barras: number, ancho: number): number =>
  barras < 2 || ancho <= 0 ? HUECO_TIRA : Math.min(HUECO_TIRA, Math.floor(ancho / barras / 4));
