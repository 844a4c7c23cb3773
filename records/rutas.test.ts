import { afterAll, beforeAll, expect, test } from 'vitest';
import { abrirApp, type AppDePruebas } from '@/backend/pruebasApp';
import type * as Rutas from './rutas';

let app: AppDePruebas;
let rutas: typeof Rutas;

beforeAll(async () => {
  app = await abrirApp();
  rutas = await import('./rutas');
});
afterAll(() => app.cerrar());

test('everybody at the school sees a route; only its author changes it', async () => {
  const yo = await app.entrar('marcos.pena');
  const todas = await rutas.listarRutas();
  const ajena = todas?.find((ruta) => ruta.profesor_id !== yo);
  const mia = todas?.find((ruta) => ruta.profesor_id === yo);
  if (!ajena || !mia) throw new Error('The sample school has routes of several teachers.');
  const entera = await rutas.obtenerRuta(ajena.id);
  expect(entera).toMatchObject(ajena);
  expect(entera?.puntos?.length).toBeGreaterThan(5);

  const deOtro = 'Esa ruta la guardó otro profesor.';
  expect([await rutas.renombrarRuta(ajena.id, 'Mía'), await rutas.borrarRuta(ajena.id)]).toEqual([deOtro, deOtro]);
  expect(await rutas.obtenerRuta(ajena.id)).toEqual(entera);

  expect(await app.sinRed(() => rutas.borrarRuta(mia.id))).toMatch(/^Sin conexión/);
  expect([await rutas.renombrarRuta(mia.id, ' Norte '), (await rutas.obtenerRuta(mia.id))?.nombre]).toEqual([
    null,
    'Norte',
  ]);
  const [{ clase = '' } = {}] = await app.sql(`select origen_sesion_id as clase from rutas where id = '${mia.id}'`);
  expect(await rutas.sesionEnFavoritos(clase ?? '')).toBe(true);
  expect([await rutas.borrarRuta(mia.id), await rutas.borrarRuta(mia.id)]).toEqual([null, null]);
  expect(await rutas.renombrarRuta(mia.id, 'Norte')).toBe('Esta ruta ya no existe.');
  expect(await rutas.sesionEnFavoritos(clase ?? '')).toBe(false);
});
