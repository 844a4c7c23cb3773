import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';

const app = await abrirApp();
const { misHuecos, reservar } = await import('./reservas');
afterAll(() => app.cerrar());

const DIA = 86_400_000;

test('a booking whose answer got lost is there once, and the next try says so', async () => {
  await app.entrar('marta.soler');
  const libres = () => misHuecos(Date.now(), Date.now() + 10 * DIA, null);
  const hueco = (await libres())?.at(-1);
  if (!hueco) throw new Error('Nothing can be booked.');
  expect(await app.sinRespuesta(() => reservar(hueco))).toBe('Sin conexión: inténtalo cuando vuelva la cobertura.');
  expect(await libres()).not.toContainEqual(hueco);
  expect(await reservar(hueco)).toBeNull();

  await app.entrar('diego.marin');
  expect(await reservar(hueco)).toBe('Ese hueco ya no está libre. Elige otro.');
});
