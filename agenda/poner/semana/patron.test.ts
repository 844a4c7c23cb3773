import { expect, test } from 'vitest';
import { conDia, horasSemanales, leerBloque, textoBloque } from './patron';

test.each([
  ['9', '14.30', '9:00 a 14:30'],
  ['09:05', '930', '9:05 a 9:30'],
  ['14:00', '9:00', 'al revés'],
  ['9:00', '9:00', 'al revés'],
  ['9:00', '24:00', null],
  ['', '14', null],
])('%s to %s', (de, a, esperado) => {
  const bloque = leerBloque(de, a);
  expect(typeof bloque === 'object' && bloque ? textoBloque(bloque) : bloque).toBe(esperado);
});

test('the hours of a day stand by their start, not as texts', () => {
  const semana = Array.from({ length: 7 }, () => []);
  const patron = conDia(semana, 2, [
    { desde: '16:00', hasta: '18:30' },
    { desde: '9:00', hasta: '14:00' },
  ]);
  expect(patron[2]?.map(textoBloque)).toEqual(['9:00 a 14:00', '16:00 a 18:30']);
  expect(horasSemanales(patron)).toBe(450);
});
