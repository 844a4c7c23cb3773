import { expect, test } from 'vitest';
import { app, entrar, retener } from './app';

const velmora = app();

test('a new school whose head could not be created at first', async () => {
  const pagina = await velmora.telefono();
  await entrar(pagina, 'ana.bosch');
  const boton = (name: string) => pagina.getByRole('button', { name, exact: true });
  await pagina.getByText('Desde el principio').waitFor();

  await pagina.getByRole('tab', { name: 'Autoescuelas' }).click();
  await boton('Nueva autoescuela').click();
  const campo = (name: string) => pagina.getByRole('textbox', { name, exact: true });
  await campo('Nombre').first().fill('Autoescuela Moncayo');
  await campo('Nombre').last().fill('inés');
  await campo('Apellidos').fill('lacasa');
  await campo('Email').fill('laura.gil@example.com'); // somebody else's
  await boton('Crear autoescuela y su dirección').click();
  await pagina.getByText('La autoescuela se ha creado, pero no su dirección:', { exact: false }).waitFor();
  expect(await campo('Nombre').first().isEditable()).toBe(false);

  await campo('Email').fill('');
  await boton('Poner su dirección').click();
  await pagina.getByText('Acceso de dirección de Inés').waitFor();
  await boton('Hecho').click();
  await boton('Autoescuela Moncayo').click();
  await pagina.getByText('Inés', { exact: true }).waitFor();
  const [hay] = await velmora.backend.sql(`select count(*) from autoescuelas where nombre = 'Autoescuela Moncayo'`);
  expect(hay?.count).toBe('1');
});

test('who goes back while a school is being made stays in the list', async () => {
  const pagina = await velmora.telefono('/plataforma/autoescuelas/nueva');
  await entrar(pagina, 'ana.bosch');
  const boton = (name: string) => pagina.getByRole('button', { name, exact: true });
  const soltar = await retener(pagina, /functions\/v1\/admin/);
  await pagina.getByRole('textbox', { name: 'Nombre' }).first().fill('Autoescuela Ebro');
  await boton('Crear autoescuela').click();
  await boton('Creando…').waitFor();
  await boton('Volver').click();
  await boton('Nueva autoescuela').waitFor();
  soltar();
  await pagina.getByText('Autoescuela Ebro creada').waitFor();
  await boton('Autoescuela Ebro').waitFor();
  expect(new URL(pagina.url()).pathname).toBe('/plataforma/autoescuelas');
});

test('a teacher who was found and deleted is gone from what was found; the list is as it was before', async () => {
  const pagina = await velmora.telefono('/plataforma/autoescuelas');
  await entrar(pagina, 'ana.bosch');
  const boton = (name: string | RegExp) => pagina.getByRole('button', { name });
  const buscador = pagina.getByRole('textbox', { name: 'Buscar profesor o alumno' });
  await boton(/^Ver autoescuelas de baja/).click();
  await buscador.fill('Sanz');
  await boton(/^Nuria Sanz/).click();
  await boton('Eliminar').click();
  await pagina.getByRole('dialog').getByRole('button', { name: 'Eliminar' }).click();
  await pagina.getByText('Profesor eliminado').waitFor();
  await buscador.waitFor();
  await boton(/^Nuria Sanz/).waitFor({ state: 'detached' });
  await buscador.fill('');
  await boton('Ocultar autoescuelas de baja').waitFor();
});

test('whose teacher has gone gets another one, who is a head where nobody else teaches', async () => {
  const { sql } = velmora.backend;
  const [escuela] = await sql(`select autoescuela_id as id from perfiles where nickname = 'carmen.vidal'`);
  await sql(`update perfiles set autoescuela_id = null where autoescuela_id = $1 and rol = 'profesor'`, [escuela?.id]);
  const pagina = await velmora.telefono(`/plataforma/autoescuelas/${escuela?.id}/profesores`);
  await entrar(pagina, 'ana.bosch');
  const boton = (name: string | RegExp) => pagina.getByRole('button', { name });
  await pagina.getByText('Alumnos sin profesor').waitFor();
  await boton(/^Diego Marín/).click();
  await boton('Cambiar profesor').click();
  await boton(/^Carmen Vidal/)
    .last()
    .click();
  await pagina.getByText('Profesor cambiado').waitFor();
  await boton(/^Diego Marín/).waitFor({ state: 'detached' });
  const [diego] = await sql(
    `select p.nickname from alumnos a join perfiles p on p.id = a.profesor_id where a.nombre = 'Diego'`,
  );
  expect(diego?.nickname).toBe('carmen.vidal');
});

test('a head who only directs and has lost the password gets in again; the last school is not taken from her in silence', async () => {
  const [escuela] = await velmora.backend.sql(
    `select d.autoescuela_id as id from admin_autoescuelas d join perfiles p on p.id = admin_id where nickname = 'andres.luna'`,
  );
  const pagina = await velmora.telefono(`/plataforma/autoescuelas/${escuela?.id}/direccion`);
  await entrar(pagina, 'ana.bosch');
  const boton = (name: string | RegExp) => pagina.getByRole('button', { name });
  await boton(/^Andrés Luna/).click();
  await boton('Nueva contraseña provisional').click();
  await boton('Generar').click();
  const clave = await pagina
    .getByRole('dialog')
    .getByText(/^\w{12}$/)
    .textContent();
  const otra = await velmora.telefono();
  await entrar(otra, 'andres.luna', clave ?? '');
  await otra.getByRole('button', { name: 'Guardar y empezar' }).waitFor();

  await boton('Hecho').click();
  await boton(/^Andrés Luna/).click();
  await boton('Quitar de la dirección').click();
  await pagina.getByText('Se queda sin autoescuela: no podrá usar la app hasta que dirija otra.').waitFor();
});
