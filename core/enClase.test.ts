import { expect, test, vi } from 'vitest';
import { empezarClase, trasLaClase } from './enClase';

test('what arrives during a class counts when its last screen has closed, once and in order', () => {
  vi.useFakeTimers();
  const hechas: string[] = [];
  const [una, otra] = ['una', 'otra'].map((que) => () => void hechas.push(que));
  const cerrarPractica = empezarClase();
  for (const hacer of [una, otra, una]) if (hacer) trasLaClase(hacer);
  cerrarPractica();
  const cerrarFirma = empezarClase();
  vi.runAllTimers();
  expect(hechas).toEqual([]);
  cerrarFirma();
  vi.runAllTimers();
  expect(hechas).toEqual(['una', 'otra']);
  if (una) trasLaClase(una);
  expect(hechas).toEqual(['una', 'otra', 'una']);
  vi.useRealTimers();
});
