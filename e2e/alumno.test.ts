import { type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { app, entrar } from './app';

const velmora = app();

test('a student books a free hour, notes it and cancels it; whoever comes too late hears so and sees what is left', async () => {
  const [uno, otro] = await Promise.all([velmora.telefono(), velmora.telefono()]);
  const reservas = async () => {
    const [fila] = await velmora.backend.sql(
      `select count(*) as n from franjas where inicio > now()
       and alumno_id = (select id from alumnos where nombre = 'Diego' and apellidos like 'Mar%')`,
    );
    return Number(fila?.n);
  };
  const antes = await reservas();

  const horas = (pagina: Page) => pagina.getByRole('button', { name: /^\d\d:\d\d/ });
  const elegir = async (pagina: Page, usuario: string): Promise<string> => {
    await entrar(pagina, usuario);
    await pagina.getByText('Tu próxima clase').waitFor();
    await pagina.getByRole('tab', { name: 'Reservar' }).click();
    if (usuario === 'marta.soler') await pagina.getByRole('radio', { name: 'Laura' }).click(); // one of her two
    await pagina.getByRole('button', { name: 'Mes siguiente' }).click();
    const hora = (await horas(pagina).last().textContent()) ?? '';
    await horas(pagina).last().click();
    await pagina.getByRole('button', { name: 'Reservar', exact: true }).click();
    return hora;
  };
  const confirmar = (pagina: Page) =>
    pagina.getByRole('dialog').getByRole('button', { name: 'Reservar', exact: true }).click();
  const hora = await elegir(uno, 'diego.marin');
  expect(await elegir(otro, 'marta.soler')).toBe(hora);

  await confirmar(uno);
  await uno.getByRole('button', { name: 'Añadir a mi calendario' }).click();
  await expect
    .poll(() => uno.evaluate(() => window.__telefono.eventos.at(-1)?.titulo))
    .toBe('Clase de conducir con Laura');
  expect(await reservas()).toBe(antes + 1);

  await confirmar(otro);
  await otro.getByText('Ese hueco ya no está libre. Elige otro.').waitFor();
  await otro.getByRole('button', { name: 'Vale' }).click();
  await expect.poll(() => horas(otro).allTextContents()).not.toContain(hora);

  await uno.getByRole('tab', { name: 'Clases' }).click();
  await uno.getByRole('button', { name: 'Anular' }).last().click();
  await uno.getByRole('button', { name: 'Anular clase' }).click();
  await uno.getByText('Clase anulada').waitFor();
  expect(await reservas()).toBe(antes);

  // The hour is free again for who comes back to the app.
  await otro.evaluate(() => {
    window.__telefono.estado = 'fondo';
    window.__telefono.estado = 'activa';
  });
  await expect.poll(() => horas(otro).allTextContents()).toContain(hora);
});

test('a class leads back to where it was opened, and the classes still begin with their list', async () => {
  const pagina = await velmora.telefono();
  const boton = (nombre: RegExp | string) => pagina.getByRole('button', { name: nombre });
  const volver = () => boton('Volver').click();
  const enClase = () => pagina.getByText('Con Laura Gil Ferrer').waitFor();
  await entrar(pagina, 'diego.marin');
  await boton(/^Tu profesor te dice/).click();
  await enClase();
  await volver();
  await boton(/^Tus tickets/).click();
  await pagina.getByText(/^Usados/).click();
  await boton(/^Ticket 13/).click();
  await enClase();
  await volver();
  await boton(/^Ticket 13/).waitFor();
  await volver();
  await pagina.getByRole('tab', { name: 'Clases' }).click();
  await boton(/1\.ª clase/).waitFor();
});
