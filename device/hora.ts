import type { PuntoGps } from './tipos';

/** A position that comes so late is no sign of a wrong clock. */
const TARDE = 10 * 60_000;
/** It can't come before its time, but for what clocks always differ by. */
const PRONTO = -2000;

/** What the phone's clock is ahead of the satellites', once that is plain. */
let adelanto = 0;

const creible = (retraso: number) => retraso >= PRONTO && retraso <= TARDE;

/**
 * Positions carry the time of the satellites. All else that happens in a class is told by the phone's clock, which may be
 * hours off: so they get that one's. `puntos`: just delivered, the latest last.
 */
export function aLaHoraDelMovil(puntos: PuntoGps[], ahora: number): PuntoGps[] {
  const retraso = ahora - (puntos.at(-1)?.t ?? ahora);
  if (!creible(retraso - adelanto)) adelanto = creible(retraso) ? 0 : retraso;
  return adelanto ? puntos.map((punto) => ({ ...punto, t: punto.t + adelanto })) : puntos;
}
