import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { SIN_RESPUESTA } from '@/core/peticiones';

const app = await abrirApp();
const { PROPIO } = await import('@/core/memoria');
const { apuntarUnaVez, comercial, releer } = await import('./datos');
afterAll(() => app.cerrar());

test('a call whose answer got lost is there once; the same result again is another call', async () => {
  await app.entrar('ana.bosch');
  const leido = (await comercial.cargar(PROPIO)) ?? expect.fail('The register could not be read.');
  const antes = leido.lista.find(({ a }) => a.estado === 'sin_llamar') ?? expect.fail();
  const { id } = antes.a;
  const llamadas = async () => (await app.sql(`select id from crm_acciones where nota = 'Buzón'`)).length;
  const apuntar = apuntarUnaVez();
  const apunte = { resultado: 'no_contesta', persona: '', nota: 'Buzón', proxima: Date.now() + 3_600_000 } as const;

  expect(await app.sinRespuesta(() => apuntar(antes, apunte))).toBe(SIN_RESPUESTA);
  expect(await app.sinRed(() => apuntar(antes, apunte))).toBe(SIN_RESPUESTA);
  expect(await apuntar(antes, apunte)).toBeNull();
  expect(await llamadas()).toBe(1);

  const ahora = (await releer(id)) ?? expect.fail();
  expect(ahora.a.estado).toBe('no_contesta');
  expect(await apuntar(ahora, apunte)).toBeNull();
  expect(await llamadas()).toBe(2);
});
