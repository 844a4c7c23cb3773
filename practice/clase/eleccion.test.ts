import { expect, test } from 'vitest';
import { type SesionLocal } from '@/core/registros';
import { elegirSesion } from './eleccion';

const MINUTO = 60_000;
const AHORA = 100 * MINUTO;

/** An unfinished class in which something happened so many minutes ago. */
const abierta = (id: string, hace: number, mas: Partial<SesionLocal> = {}): SesionLocal => ({
  id,
  alumnoId: 'a',
  tipo: 'practica',
  inicio: AHORA - hace * MINUTO,
  fin: null,
  metros: 0,
  puntos: [],
  eventos: [],
  ...mas,
});
const elegir = (sesiones: SesionLocal[], mas: Partial<Parameters<typeof elegirSesion>[0]> = {}) =>
  elegirSesion({ alumnoId: 'a', pista: false, yo: 'yo', sesiones, franja: null, ...mas }, AHORA, 'nueva');

test.each([
  ['a recent one goes on', [abierta('s', 29)], {}, 's', []],
  ['an abandoned one only gets its end', [abierta('s', 31)], {}, 'nueva', ['s']],
  ['unless the teacher asked for it', [abierta('r', 5), abierta('s', 31)], { reanudar: 's' }, 's', []],
  ["never another teacher's", [abierta('s', 1, { profesorId: 'otro' })], { reanudar: 's' }, 'nueva', []],
  ['nor a finished one', [abierta('s', 1, { fin: AHORA })], { reanudar: 's' }, 'nueva', []],
  ['nor any before it is known who teaches', [abierta('s', 1)], { yo: undefined }, 'nueva', []],
  ['one of the track waits until it is asked for', [abierta('s', 31, { prueba: 'destreza' })], {}, 'nueva', []],
])('%s', (_, sesiones, peticion, id, abandonadas) => {
  const elegida = elegir(sesiones, peticion);
  expect(elegida.sesion.id).toBe(id);
  expect(elegida.nueva).toBe(id === 'nueva');
  expect(elegida.abandonadas.map((s) => s.id)).toEqual(abandonadas);
});

test('a new class takes slot and vehicle from the agenda', () => {
  const franja = { alumnoId: 'a', franjaId: 'f', vehiculoId: 'v' };
  expect(elegir([], { franja, pista: true }).sesion).toMatchObject({
    inicio: AHORA,
    franjaId: 'f',
    vehiculoId: 'v',
    prueba: 'destreza',
  });
});
