import { expect, test } from 'vitest';
import { altoMaximo, colocar } from './colocar';

const VENTANA = { ancho: 390, alto: 800, arriba: 20, abajo: 20 };
const caja = (y: number, h: number) => ({ x: 10, y, w: 370, h });

test.each([
  ['without a light it stands in the middle', null, 200, { y: 300, flecha: null, h: undefined }],
  ['below a zone of the upper half', caja(100, 50), 200, { y: 166, flecha: 'arriba', h: 50 }],
  ['above one of the lower half', caja(600, 50), 200, { y: 384, flecha: 'abajo', h: 50 }],
  ['on the other side where its own has no room', caja(300, 330), 240, { y: 44, flecha: 'abajo', h: 330 }],
  ['of a long list only the beginning is lit', caja(60, 700), 300, { y: 468, flecha: 'arriba', h: 392 }],
  ['a bubble as high as the window covers the light', caja(60, 700), 736, { y: 32, flecha: null, h: 700 }],
])('%s', (_, luz, alto, esperado) => {
  const { y, flecha, luz: puesta } = colocar(luz, alto, VENTANA);
  expect({ y, flecha, h: puesta?.h }).toEqual(esperado);
});

test.each([
  ['all of the window without a light', null, 736],
  ['the room above the light', caja(500, 50), 452],
  ['the room below the beginning of a long list', caja(100, 600), 582],
  ['all again where a light in the middle of a low window leaves next to nothing', caja(230, 90), 376, 440],
])('a bubble may be as high as %s', (_, luz, alto, ventana = VENTANA.alto) => {
  expect(altoMaximo(luz, { ...VENTANA, alto: ventana })).toBe(alto);
});
