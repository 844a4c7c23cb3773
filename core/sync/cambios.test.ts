import { expect, test } from 'vitest';
import { type SesionLocal } from '@/core/registros';
import { anotar, camposQueSuben, trasSubir, trasSubirTraza } from './cambios';

const falta = { id: 'f', t: 1, lat: 1, lng: 1, tipo: 'stop', gravedad: 'L', nota: '', origen: 'directo' } as const;
const punto = (t: number) => ({ lat: 1, lng: 1, t, acc: 5 });
const clase = (cambios: Partial<SesionLocal> = {}): SesionLocal => ({
  id: 's',
  alumnoId: 'a',
  tipo: 'practica',
  inicio: 1,
  fin: 2,
  metros: 9,
  puntos: [],
  eventos: [falta],
  nombre: 'Primera',
  ...cambios,
});

test('a class remembers what changed here until the server has taken that very change', () => {
  const enviada = anotar(clase(), clase({ nombre: undefined, eventos: [], minutos: 5 }));
  expect(enviada.porSubir).toEqual(['nombre', 'f']);
  const despues = anotar(enviada, { ...enviada, eventos: [{ ...falta, nota: 'Sin mirar' }], habitos: [] });
  expect(despues.porSubir).toEqual(['nombre', 'f', 'habitos']);
  expect(trasSubir(despues, enviada, ['nombre', 'f']).porSubir).toEqual(['f', 'habitos']);
  expect(trasSubir(enviada, enviada, ['nombre', 'f']).porSubir).toBeUndefined();
});

test('the track leaves the phone when the finished class is over there with all of it', () => {
  const abierta = clase({ fin: null, puntos: [punto(1)] });
  const acabada = clase({ puntos: [punto(1)] });
  expect(trasSubirTraza(abierta, abierta).puntos).toHaveLength(1);
  expect(trasSubirTraza(acabada, abierta).puntos).toHaveLength(1);
  expect(trasSubirTraza(clase({ puntos: [punto(1), punto(2)] }), acabada).puntos).toHaveLength(2);
  expect(trasSubirTraza(acabada, acabada).puntos).toEqual([]);
});

const ENTERA = ['fin', 'metros', 'nombre', 'pista'];
const sellada = { ficha: { huella: 'h' }, porSubir: [...ENTERA, 'ficha'] };

test.each<[que: string, sesion: Partial<SesionLocal>, finAlli: string | null, suben: string[]]>([
  ['only what changed', { porSubir: ['nombre', 'f'] }, '2026', ['nombre']],
  ['an end that the server lacks', { porSubir: [] }, null, ['fin', 'metros']],
  ['a real end in place of another one', {}, '2026', ENTERA],
  ['a supposed end where there is none', { finSupuesto: true }, null, ENTERA],
  ['but not over an end', { finSupuesto: true }, '2026', ['nombre']],
  ['nor does a class that goes on here open it again', { fin: null }, '2026', ['nombre']],
  ['the hours that a seal covers', { ...sellada, finSupuesto: true }, '2026', ['ficha', 'fin', 'inicio', 'nombre']],
])('of a class go up: %s', (_, sesion, fin, suben) => {
  const campos = camposQueSuben(clase({ porSubir: ENTERA, ...sesion }), { fin, actualizado_en: '' });
  expect(campos.sort()).toEqual(suben);
});
