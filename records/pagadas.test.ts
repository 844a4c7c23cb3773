import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { ID } from '@/backend/semilla/ids';

const app = await abrirApp();
const { apuntarPago, intentoPara, pagosDe } = await import('./pagadas');
afterAll(() => app.cerrar());

test('who has found the entry whose answer got lost can add another one like it', async () => {
  await app.entrar('carmen.vidal');
  const alumno = ID.alumnos.alba;
  const apuntar = async () => {
    const pago = { clases: 10, importe: null, fecha: '2031-03-04', nota: null };
    return apuntarPago(ID.escuelas.puente, alumno, intentoPara(alumno, await pagosDe(alumno)), pago);
  };
  const antes = (await pagosDe(alumno))?.length ?? 0;
  expect(await app.sinRespuesta(apuntar)).toEqual(expect.any(String));
  await apuntar();
  expect(await pagosDe(alumno)).toHaveLength(antes + 2);
});
