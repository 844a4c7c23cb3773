import { expect, test } from 'vitest';
import { type EstadoApp } from '@/device/tipos';
import { type Cerrojo, trasMoverse } from './cerrojo';

const MINUTO = 60_000;
const ABIERTO: Cerrojo = { app: 'activa', fuera: null, abierto: true };

test.each<[string, [EstadoApp, number][], boolean]>([
  [
    '2 min 59 s away',
    [
      ['fondo', 0],
      ['activa', 3 * MINUTO - 1000],
    ],
    true,
  ],
  [
    '3 min away',
    [
      ['fondo', 0],
      ['activa', 3 * MINUTO],
    ],
    false,
  ],
  [
    'an hour under a call, never in the background',
    [
      ['inactiva', 0],
      ['activa', 60 * MINUTO],
    ],
    true,
  ],
  [
    'away by way of a call',
    [
      ['fondo', 0],
      ['inactiva', 2 * MINUTO],
      ['fondo', 2 * MINUTO],
      ['activa', 3 * MINUTO],
    ],
    false,
  ],
  [
    'twice two minutes away',
    [
      ['fondo', 0],
      ['activa', 2 * MINUTO],
      ['fondo', 2 * MINUTO],
      ['activa', 4 * MINUTO],
    ],
    true,
  ],
])('%s', (_, pasos, abierto) => {
  const final = pasos.reduce((cerrojo, [app, ahora]) => trasMoverse(cerrojo, app, ahora), ABIERTO);
  expect(final).toEqual({ app: 'activa', fuera: null, abierto });
});
