import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { type SesionLocal } from '@/core/registros';

const app = await abrirApp();
const { miPerfil } = await import('@/core/perfil');
const { cargarCoches, cochePorDefecto, cochesGuardados, kmDeCoche, recordarCoche } = await import('./coches');
const { recordarKm } = await import('@/records/km');
afterAll(() => app.cerrar());

test('a head of several schools is offered the cars of the one where she teaches, also without network', async () => {
  await app.entrar('carmen.vidal');
  await miPerfil();
  const [fila] = await app.sql(
    `select string_agg(matricula, ' ' order by matricula) as matriculas from vehiculos
     where activo and autoescuela_id = (select autoescuela_id from perfiles where nickname = 'carmen.vidal')`,
  );
  const coches = await cargarCoches();
  expect(coches.map(({ matricula }) => matricula).join(' ')).toBe(fila?.matriculas);
  expect(await app.sinRed(cargarCoches)).toEqual(coches);
  expect(cochesGuardados()).toEqual(coches);
});

test('the usual car comes first, else the last one driven, if it is still there', () => {
  const coche = (id: string, profesor_habitual_id: string | null = null) => ({
    id,
    matricula: id,
    modelo: null,
    profesor_habitual_id,
  });
  const flota = [coche('a'), coche('b', 'otra'), coche('c', 'yo'), coche('d', 'yo')];
  recordarCoche('b');
  expect(cochePorDefecto(flota, 'yo')).toBe('c');
  expect(cochePorDefecto(flota, undefined)).toBe('b');
  expect(cochePorDefecto([coche('a')], 'yo')).toBeNull();
});

test('a class begins with the odometer of its car, as the last class with a reading left it', () => {
  const clase = (vehiculoId: string, kmFinal?: number, fin: number | null = 1): SesionLocal => ({
    id: 's',
    alumnoId: 'a',
    tipo: 'practica',
    inicio: 0,
    fin,
    metros: 0,
    puntos: [],
    eventos: [],
    vehiculoId,
    ficha: { kmFinal },
  });
  const clases = [clase('uno', 900, null), clase('otro', 5), clase('uno'), clase('uno', 800), clase('uno', 700)];
  recordarKm(123);
  expect(kmDeCoche('uno', clases)).toBe(800);
  expect(kmDeCoche('dos', clases)).toBe(123);
  expect(kmDeCoche(null, clases)).toBe(123);
});
