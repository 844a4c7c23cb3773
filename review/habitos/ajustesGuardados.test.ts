import { afterAll, beforeAll, expect, test } from 'vitest';
import { abrirApp, type AppDePruebas } from '@/backend/pruebasApp';
import { type AjustesHabitos, ocultar } from './ajustes';
import type * as Guardados from './ajustesGuardados';

let app: AppDePruebas;
let yo: string;
let habitos: typeof Guardados;

beforeAll(async () => {
  app = await abrirApp();
  yo = await app.entrar('marcos.pena');
  habitos = await import('./ajustesGuardados');
});
afterAll(() => app.cerrar());

const ocultos = (a: AjustesHabitos | undefined) => a?.listas.moto?.ocultos.join() ?? '';
const enServidor = async () => {
  const [fila] = await app.sql(`select datos from habitos_profesor where perfil_id = '${yo}'`);
  return ocultos(fila?.datos ? JSON.parse(fila.datos) : undefined);
};
const aqui = () => ocultos(habitos.ajustesHabitosDe(yo));
const alternar = (codigo: string, si = true) =>
  habitos.guardarAjustesHabitos(yo, ocultar(habitos.ajustesHabitosDe(yo), 'moto', codigo, si));

test('the last change wins, here and on the server', async () => {
  await app.sinRed(async () => {
    alternar('h-eje');
    await habitos.bajarAjustesHabitos(yo);
  });
  expect([aqui(), await enServidor()]).toEqual(['h-eje', '']);
  // What waits goes up before anything comes down.
  await habitos.bajarAjustesHabitos(yo);
  await expect.poll(enServidor).toBe('h-eje');
  expect(aqui()).toBe('h-eje');

  // Three changes in a row, and a download that was under way.
  const bajada = habitos.bajarAjustesHabitos(yo);
  alternar('h-lento');
  alternar('h-rapido');
  alternar('h-eje', false);
  await bajada;
  expect(aqui()).toBe('h-lento,h-rapido');
  await expect.poll(enServidor).toBe('h-lento,h-rapido');

  // With nothing to send, what was changed on another phone comes.
  await expect.poll(() => localStorage.getItem(`kv:habitos_profesor_pendiente:${yo}`)).toBe('false');
  await app.sql(
    `update habitos_profesor set datos = '{"listas":{"moto":{"ocultos":["h-dudas"]}}}' where perfil_id = '${yo}'`,
  );
  await habitos.bajarAjustesHabitos(yo);
  expect(aqui()).toBe('h-dudas');
});
