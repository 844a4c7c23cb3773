import { deYmdES, sumarDias, ymdES } from '@/core/fechas';

/** An hour of the day that comes so many days after today, or came before it. */
export const enDia = (dias: number, hora: number, ahora = Date.now()): number =>
  deYmdES(ymdES(sumarDias(ahora, dias)), hora * 60);
