// What begins in a period, as all who show an agenda read it.
import { iso } from '@/core/fechas';
import { type Consulta, todas } from '@/core/peticiones';

/** Slots or practices, by start; null when they can't be read. */
export const leerPeriodo = <T extends { id: string; inicio: string }>(
  desde: number,
  hasta: number,
  pedir: () => Consulta<T>,
): Promise<T[] | null> => todas<T>(() => pedir().gte('inicio', iso(desde)).lt('inicio', iso(hasta)), { por: 'inicio' });

/** A practice with its times. One that still goes on has no end. */
export const enPractica = <T extends { inicio: string; fin: string | null }>(fila: T) => ({
  ...fila,
  inicio: Date.parse(fila.inicio),
  fin: fila.fin === null ? null : Date.parse(fila.fin),
});
