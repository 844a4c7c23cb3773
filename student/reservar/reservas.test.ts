import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';

const app = await abrirApp();
const { misHuecos, reservadaAntes, reservar } = await import('./reservas');
const { sinRespuesta } = await import('@/core/peticiones');
afterAll(() => app.cerrar());

const DIA = 86_400_000;

test('who takes another hour after a lost answer learns first that the one before is booked', async () => {
  await app.entrar('marta.soler');
  const libres = () => misHuecos(Date.now(), Date.now() + 10 * DIA, null);
  const [otro, , hueco] = (await libres())?.slice(-3) ?? [];
  if (!hueco || !otro) throw new Error('Too little can be booked.');
  const fallo = await app.sinRespuesta(() => reservar(hueco));
  expect(fallo).toMatch(/^Puede que ya la tengas reservada/);
  expect(sinRespuesta(fallo)).toBe(true);
  expect(await libres()).not.toContainEqual(hueco);

  expect(await reservadaAntes(hueco)).toBeNull(); // it is asked for again, and the server says so
  expect(await app.sinRed(() => reservadaAntes(otro))).toBeUndefined();
  expect(await reservadaAntes(otro)).toEqual(hueco);
  expect(await reservadaAntes(otro)).toBeNull(); // told once

  await app.entrar('diego.marin');
  expect(await reservar(hueco)).toBe('Ese hueco ya no está libre. Elige otro.');
  expect(await reservadaAntes(otro)).toBeNull();
});
