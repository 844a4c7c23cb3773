import { afterAll, expect, test } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { ID } from '@/backend/semilla/ids';
import { type SesionLocal } from '@/core/registros';

const app = await abrirApp();
const { miPerfil } = await import('@/core/perfil');
const { cochePorDefecto, cochesDeEscuela, kmDeCoche, lecturaEnServidor, recordarCoche } = await import('./coches');
const { recordarKm } = await import('@/records/km');
afterAll(() => app.cerrar());

test('a head of several schools is offered the cars of the one where she teaches, also without network', async () => {
  await app.entrar('carmen.vidal');
  const escuela = (await miPerfil())?.autoescuela_id ?? '';
  const [fila] = await app.sql(
    `select string_agg(matricula, ' ' order by matricula) as matriculas from vehiculos
     where activo and autoescuela_id = (select autoescuela_id from perfiles where nickname = 'carmen.vidal')`,
  );
  const coches = await cochesDeEscuela.cargar(escuela);
  expect(coches?.map(({ matricula }) => matricula).join(' ')).toBe(fila?.matriculas);
  expect(await app.sinRed(() => cochesDeEscuela.recargar(escuela))).toBeUndefined();
  expect(cochesDeEscuela.leer(escuela)).toEqual(coches);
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

const clase = (vehiculoId: string, inicio: number, kmFinal?: number, fin: number | null = 1): SesionLocal => ({
  id: 's',
  alumnoId: 'a',
  tipo: 'practica',
  inicio,
  fin,
  metros: 0,
  puntos: [],
  eventos: [],
  vehiculoId,
  ficha: { kmFinal },
});

test('a class begins with the odometer of its car, as the last class with a reading left it', () => {
  const clases = [clase('uno', 9, 900, null), clase('otro', 8, 5), clase('uno', 7), clase('uno', 6, 800)];
  expect(kmDeCoche('uno', clases, null, true)).toBe(800);
  expect(kmDeCoche('uno', clases, { km: 850, inicio: 7 }, true)).toBe(850);
  expect(kmDeCoche('uno', clases, { km: 750, inicio: 5 }, true)).toBe(800);
});

test('the last reading of the phone is proposed for its own car; one of no known car, where there is none to choose', () => {
  recordarKm(123, 'dos');
  expect(kmDeCoche('dos', [], null, true)).toBe(123);
  expect(kmDeCoche('tres', [], null, true)).toBeNull();
  expect(kmDeCoche(null, [], null, true)).toBeNull();
  // A motorbike class in a school that has only cars.
  expect(kmDeCoche(null, [], null, false)).toBeNull();
  recordarKm(456, null);
  expect(kmDeCoche('dos', [], null, true)).toBeNull();
  expect(kmDeCoche(null, [], null, true)).toBeNull();
  expect(kmDeCoche(null, [], null, false)).toBe(456);
});

test('a colleague who has just left the car is known before the next download', async () => {
  const [fila] = await app.sql(
    `select vehiculo_id, ficha ->> 'kmFinal' as km, extract(epoch from inicio) * 1000 as inicio from sesiones
     where autoescuela_id = $1 and vehiculo_id is not null and fin is not null and ficha ->> 'kmFinal' is not null
     order by inicio desc limit 1`,
    [ID.escuelas.puente],
  );
  await app.entrar('laura.gil');
  const coche = String(fila?.vehiculo_id);
  expect(await lecturaEnServidor(coche)).toEqual({ km: Number(fila?.km), inicio: Number(fila?.inicio) });
  expect(await app.sinRed(() => lecturaEnServidor(coche))).toBeNull();
});
