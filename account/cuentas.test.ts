import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { ID } from '@/backend/semilla/ids';

const app = await abrirApp();
const { accionOficina, buscarPerfiles, cuentaOficina, invocar, ponerAlFrente } = await import('./cuentas');
const { SIN_ACTUALIZAR, SIN_RESPUESTA } = await import('@/core/peticiones');
await app.entrar('ana.bosch');
afterAll(() => app.cerrar());

test('people are found by a part of their name, taken literally', async () => {
  const hallar = async (texto: string) => (await buscarPerfiles(texto))?.map(({ nickname }) => nickname);
  expect(await hallar(' GIL ')).toEqual(expect.arrayContaining(['laura.gil', 'elena.pardo']));
  expect(await hallar('gil laura,%)')).toEqual(['laura.gil']);
  for (const texto of ['marcos pena', 'PEÑA', 'peñá']) expect(await hallar(texto)).toEqual(['marcos.pena']);
  for (const texto of [' a ', '%%', '__', 'l*a', '\\\\']) expect(await hallar(texto)).toEqual([]);
});

test('a new head who also teaches', async () => {
  expect(await ponerAlFrente(ID.ivan, ID.escuelas.delicias, true)).toBeNull();
  expect(await ponerAlFrente(ID.diego, ID.escuelas.delicias, true)).toEqual(expect.any(String));
  await app.sql(`create function no() returns trigger language plpgsql as $$ begin raise 'Hoy no.'; end $$`);
  await app.sql('create trigger no before update of autoescuela_id on perfiles for each row execute function no()');
  expect(await ponerAlFrente(ID.marcos, ID.escuelas.delicias, true)).toMatch(
    /^Ya la dirige, pero no se pudo marcar que da clase: ./,
  );
});

test('an office account, and a server that is too old', async () => {
  expect(await cuentaOficina(ID.escuelas.prueba)).toEqual({ datos: null, error: null });
  const { datos } = await accionOficina('crear', ID.escuelas.prueba);
  expect(await cuentaOficina(ID.escuelas.prueba)).toMatchObject({
    datos: { nickname: datos?.usuario, estado: 'activo' },
  });
  expect((await app.sinRed(() => cuentaOficina(ID.escuelas.prueba))).error).toBe(SIN_RESPUESTA);
  expect((await invocar({ accion: 'algo_nuevo' })).error).toBe(SIN_ACTUALIZAR);
});
