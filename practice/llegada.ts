// When a position was measured, in the time of its track.

/**
 * The last position of a track: its time there, and when it came by the phone's clock. `desfase`: how far off stamps
 * are. `duda`: how far off its own one was, if that was something new.
 */
export type Llegada = Readonly<{ t: number; en: number; desfase: number; duda: number }>;

/** Clocks that are right agree this well. */
const ACUERDO = 2000;
/** A position that is on its way for longer is taken for a new one. */
export const DEMORA = 60_000;
/** Between two positions. */
const RITMO = 1000;

export const llegadaEn = (t: number): Llegada => ({ t, en: t, desfase: 0, duda: 0 });

/**
 * Dates a position that comes now. The time of a track only goes forward, whatever happens in the middle of a class to
 * the clock of the phone or to the one that stamps the positions. Where a stamp can't be true, the phone tells how long
 * ago the last position came; those after it are believed again, or are all as far off. Null: the position was on its
 * way for some seconds, and the car has been seen further on.
 */
export function fechar(sello: number, ahora: number, { t, en, desfase, duda }: Llegada): Llegada | null {
  const hora = t + ahora - en;
  const tope = Math.max(ahora, hora, t) + ACUERDO;
  const posibles = [sello + desfase, sello + duda].filter((momento) => {
    const vieja = hora - momento >= ACUERDO; // else it was measured just now, whatever the stamp says
    return momento <= tope && momento > t - (vieja ? DEMORA : 2 * ACUERDO);
  });
  const momento = posibles.find((uno) => uno > t);
  if (momento !== undefined) return { t: momento, en: ahora, desfase: momento - sello, duda: momento - sello };
  if (posibles.length) return null;
  const supuesto = Math.max(hora, t + RITMO);
  return { t: supuesto, en: ahora, desfase, duda: supuesto - sello };
}
