import { expect, test } from 'vitest';
import { aLaHoraDelMovil } from './hora';

const HORA = 3_600_000;

test('positions keep the time of a phone whose clock is right, and follow one that is not', () => {
  const alLlegar = (ahora: number, ...tiempos: number[]) =>
    aLaHoraDelMovil(
      tiempos.map((t) => ({ lat: 41, lng: -1, t, acc: 5, spd: 10, hdg: 0 })),
      ahora,
    ).map(({ t }) => t);

  expect(alLlegar(10 * HORA, 10 * HORA - 300)).toEqual([10 * HORA - 300]);
  expect(alLlegar(10 * HORA + 300_000, 10 * HORA, 10 * HORA + 1000)).toEqual([10 * HORA, 10 * HORA + 1000]); // late

  // An hour slow: a fault noted now must not lie where the class began.
  expect(alLlegar(9 * HORA, 10 * HORA - 1000, 10 * HORA)).toEqual([9 * HORA - 1000, 9 * HORA]);
  expect(alLlegar(9 * HORA + 1200, 10 * HORA + 1000)).toEqual([9 * HORA + 1000]);
  expect(alLlegar(12 * HORA, 10 * HORA)).toEqual([12 * HORA]);
  expect(alLlegar(10 * HORA + 5000, 10 * HORA + 4000)).toEqual([10 * HORA + 4000]); // somebody has set it right
});
