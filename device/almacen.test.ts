import { expect, test } from 'vitest';
import { almacen } from './almacen';
import { ponerLocalStorage } from './localStorage.prueba';
import { secreto } from './secreto';

test('a full store refuses the new text and keeps the old one', () => {
  ponerLocalStorage(100);
  expect(almacen.escribir('zona', 'x'.repeat(40))).toBe(true);
  expect(almacen.escribir('zona', 'x'.repeat(200))).toBe(false);
  expect(almacen.leer('zona')).toHaveLength(40);
  almacen.borrar('zona');
  expect(almacen.escribir('clase', 'x'.repeat(60))).toBe(true);
});

test('secrets are not among the keys that a sign-out goes through', async () => {
  ponerLocalStorage();
  almacen.escribir('ae_perfil', '{}');
  await secreto.escribir(null, 'ae_recordar_acceso', 'laura');
  expect(almacen.claves()).toEqual(['ae_perfil']);
  expect(await secreto.leer(null, 'ae_recordar_acceso')).toEqual({ ok: true, texto: 'laura' });
  expect(await secreto.leer('velmora-chat', 'ae_recordar_acceso')).toEqual({ ok: true, texto: null });
});
