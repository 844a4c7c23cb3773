// A teacher's day at random: she, a head and two students put, book, move, cancel and take marks back in any order, some
// of them with a screen that is old by then, or twice because an answer got lost. Each seed is a day of its own. Whatever
// happens, only the head lays a class over another one, free time is neither lost nor made, and what was told as put is
// there.
import { afterAll, beforeAll, expect, it } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';
import { ID } from '@/backend/semilla/ids';
import { type Franja } from '@/core/agenda';
import { deYmdES, horasES, inicioDia, iso, sumarDias, ymdES } from '@/core/fechas';
import { type Azar, crearAzar } from '@/core/sync/actos.prueba';
import { horasLibres } from './modelo/huecos';
import { MINUTO, sinSolapes, type Tramo } from './modelo/tramos';

/** `SEMILLAS=500` looks further afield. */
const SEMILLAS = Number(process.env.SEMILLAS ?? 12);
/** They stay in any case, for they found a student who got the same class twice. */
const FALLARON = [36, 58, 155];
const PASOS = 40;

const app = await abrirApp();
const { supabase } = await import('@/core/supabase');
const { borrarHueco, guardarHueco, marcarClase, ponerAlumno, quitarAlumnoDeClase } = await import('./datos/escritura');
const { borrarClase, guardarClase } = await import('./escuela/datos');
afterAll(() => app.cerrar());

const { puente } = ID.escuelas;
const ALUMNOS = [ID.alumnos.diego, ID.alumnos.marta];
const DIA = sumarDias(inicioDia(Date.now()), 3);
const PASO = 15;
const en = (minutos: number) => deYmdES(ymdES(DIA), minutos);

/** The agenda as it stands, by start. */
async function leer(): Promise<Franja[]> {
  const [fila] = await app.sql(
    `select coalesce(json_agg(f order by inicio, id), '[]') as filas from franjas f
     where profesor_id = $1 and inicio >= $2 and inicio < $3`,
    [ID.laura, new Date(DIA).toISOString(), new Date(sumarDias(DIA, 1)).toISOString()],
  );
  const filas: (Franja & { inicio: string; fin: string })[] = JSON.parse(fila?.filas ?? '');
  return filas.map((f) => ({ ...f, inicio: Date.parse(f.inicio), fin: Date.parse(f.fin) }));
}

type Hecho = {
  que: string;
  hacer: () => Promise<string | null>;
  /** Hours that are taken from the free ones, or become free. */
  ocupa?: Tramo;
  libera?: Tramo;
  /** The class that is in the agenda then. Who books only names its start. */
  clase?: { inicio: number; fin?: number; alumno: string };
  /** The head knows that she lays it over another one. */
  encima?: boolean;
};

/** What somebody does with the agenda that the screen shows. `ahora`: as it really is. */
type Acto = (azar: Azar, pantalla: readonly Franja[], ahora: readonly Franja[]) => Hecho | undefined;

const esClase = ({ alumno_id, estado }: Franja) => !!alumno_id && !estado;
const esLibre = ({ alumno_id }: Franja) => !alumno_id;
const tramoAlAzar = (azar: Azar): Tramo => {
  const inicio = en(9 * 60 + PASO * azar.hasta(20));
  return { inicio, fin: inicio + PASO * (1 + azar.hasta(6)) * MINUTO };
};
const llamar = async (respuesta: PromiseLike<{ error: { message: string } | null }>) =>
  (await respuesta).error?.message ?? null;

const marcar =
  (estado: Franja['estado']): Acto =>
  (azar, pantalla) => {
    const f = azar.uno(pantalla.filter((una) => una.alumno_id && !una.estado === !!estado));
    return f && { que: `mark ${estado}`, hacer: () => marcarClase(f, estado) };
  };

const PROFESORA: Acto[] = [
  (azar, pantalla) => {
    const hora = azar.uno(horasLibres(pantalla, 30 + PASO * azar.hasta(3), 0, 0));
    const alumno = azar.uno(ALUMNOS);
    if (!hora || !alumno) return undefined;
    const { franja, inicio, fin } = hora;
    const hacer = () => ponerAlumno(franja.id, franja.actualizado_en, alumno, inicio, fin);
    return { que: 'put', hacer, ocupa: hora, clase: { inicio, fin, alumno } };
  },
  (azar) => {
    const tramo = tramoAlAzar(azar);
    const alumno = azar.uno(ALUMNOS) ?? '';
    return {
      que: 'type',
      hacer: () => guardarHueco(puente, { ...tramo, alumno }),
      ocupa: tramo,
      clase: { ...tramo, alumno },
    };
  },
  (azar, pantalla, ahora) => {
    const f = azar.uno(pantalla.filter(({ estado }) => !estado));
    const tramo = tramoAlAzar(azar);
    const antes = ahora.find(({ id }) => id === f?.id);
    const hacer = () => guardarHueco(puente, { id: f?.id, version: f?.actualizado_en, ...tramo });
    return f && { que: 'move', hacer, ...(antes && esLibre(antes) && { ocupa: antes, libera: tramo }) };
  },
  (azar, pantalla) => {
    const f = azar.uno(pantalla.filter(esClase));
    return f && { que: 'take out', hacer: () => quitarAlumnoDeClase(f.id, f.actualizado_en), libera: f };
  },
  (azar, pantalla, ahora) => {
    const f = azar.uno(pantalla.filter(esLibre));
    const ocupa = ahora.find(({ id }) => id === f?.id);
    return f && { que: 'delete', hacer: () => borrarHueco(f.id, f.actualizado_en), ocupa };
  },
  marcar('anulada'),
];

const JEFA: Acto[] = [
  (azar, pantalla) => {
    const f = azar.uno(pantalla.filter(esLibre));
    const alumno = azar.uno(ALUMNOS);
    if (!f || !alumno) return undefined;
    const { inicio, fin } = tramoAlAzar(azar);
    const clase = { ...f, profesor_id: ID.laura, alumno_id: alumno, inicio, fin };
    const encima = !sinSolapes([clase], pantalla.filter(esClase)).length;
    const dentro = { inicio: Math.max(f.inicio, inicio), fin: Math.min(f.fin, fin) };
    const hacer = () => guardarClase(puente, clase, encima);
    return { que: 'a head puts', hacer, ocupa: dentro, clase: { inicio, fin, alumno }, encima };
  },
  (azar, pantalla) => {
    const tramo = tramoAlAzar(azar);
    const alumno = azar.uno(ALUMNOS) ?? '';
    const clase = { ...tramo, id: crypto.randomUUID(), profesor_id: ID.laura, alumno_id: alumno };
    const encima = !sinSolapes([tramo], pantalla.filter(esClase)).length;
    return {
      que: 'a head lays',
      hacer: () => guardarClase(puente, clase, encima),
      clase: { ...tramo, alumno },
      encima,
    };
  },
  marcar(null),
  marcar('no_vino'),
  (azar, pantalla, ahora) => {
    const f = azar.uno(pantalla);
    const antes = ahora.find(({ id }) => id === f?.id);
    return (
      f && { que: 'a head deletes', hacer: () => borrarClase(f), ocupa: antes && esLibre(antes) ? antes : undefined }
    );
  },
];

const alumno = (yo: string): Acto[] => [
  (azar, pantalla) => {
    const hora = azar.uno(horasLibres(pantalla, 45, 0, 0));
    if (!hora) return undefined;
    const { franja, inicio } = hora;
    const hacer = () => llamar(supabase.rpc('reservar_clase', { p_franja: franja.id, p_inicio: iso(inicio) }));
    return { que: 'book', hacer, ocupa: hora, clase: { inicio, alumno: yo } };
  },
  (azar, pantalla, ahora) => {
    const f = azar.uno(pantalla.filter((una) => una.alumno_id === yo && una.reservada_en));
    const suya = ahora.find(({ id, alumno_id, estado }) => id === f?.id && alumno_id === yo && !estado);
    const hacer = () => llamar(supabase.rpc('cancelar_reserva', { p_franja: f?.id ?? '' }));
    return f && { que: 'cancel', hacer, libera: suya };
  },
];

const GENTE = [
  { quien: 'laura.gil', actos: PROFESORA },
  { quien: 'carmen.vidal', actos: JEFA },
  { quien: 'diego.marin', actos: alumno(ID.alumnos.diego) },
  { quien: 'marta.soler', actos: alumno(ID.alumnos.marta) },
];
/** What the phone keeps of each one's session: signing in anew for each step would take long. */
const sesiones = new Map<string, [string, string][]>();

beforeAll(async () => {
  const reglas = { antelacion_horas: 0, dias_vista: 14, por_semana: 0, a_la_vez: 10, anular_horas: 0 };
  await app.sql(
    `update autoescuelas set ajustes = ajustes || jsonb_build_object('reservas', $1::jsonb) where id = $2`,
    [reglas, puente],
  );
  for (const { quien } of GENTE) {
    await app.entrar(quien);
    sesiones.set(quien, Object.entries(disco()));
  }
});
const disco = () =>
  Object.fromEntries(
    Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? '').map((clave) => [
      clave,
      localStorage.getItem(clave) ?? '',
    ]),
  );

/** By quarters of an hour: how many free slots hold each. */
function cuantosLibres(franjas: readonly Tramo[]): Map<number, number> {
  const cuartos = new Map<number, number>();
  for (const { inicio, fin } of franjas)
    for (let t = inicio; t < fin; t += PASO * MINUTO) cuartos.set(t, (cuartos.get(t) ?? 0) + 1);
  return cuartos;
}
const parejas = (franjas: readonly Franja[]) =>
  franjas.filter(esClase).flatMap((una, i, clases) =>
    clases
      .slice(i + 1)
      .filter((otra) => otra.inicio < una.fin)
      .map((otra) => `${una.id} ${otra.id}`),
  );
const comoTexto = (franjas: readonly Franja[]) =>
  franjas.map((f) => `${horasES(f)} ${f.alumno_id ?? 'libre'} ${f.estado ?? ''}`).join('\n');

async function vivir(semilla: number) {
  const azar = crearAzar(semilla);
  await app.sql('delete from franjas where profesor_id = $1 or alumno_id = any ($2)', [ID.laura, `{${ALUMNOS}}`]);
  await app.sql(
    `insert into franjas (autoescuela_id, profesor_id, inicio, fin) values ($1, $2, $3, $4), ($1, $2, $4, $5)`,
    [puente, ID.laura, iso(en(9 * 60)), iso(en(12 * 60)), iso(en(13 * 60))],
  );
  let ahora = await leer();
  const pantallas = GENTE.map(() => ahora);
  for (let paso = 0; paso < PASOS; paso++) {
    const i = azar.hasta(GENTE.length);
    const { quien, actos } = GENTE[i]!;
    if (azar.si(0.6)) pantallas[i] = ahora;
    const hecho = azar.uno(actos)?.(azar, pantallas[i]!, ahora);
    if (!hecho) continue;
    for (const [clave, texto] of sesiones.get(quien) ?? []) localStorage.setItem(clave, texto);
    const error = await hecho.hacer();
    const despues = await leer();
    const donde = `seed ${semilla}, step ${paso}: ${hecho.que} → ${error}\n${comoTexto(ahora)}\n→\n${comoTexto(despues)}`;
    comprobar(hecho, error, ahora, despues, donde);
    if (azar.si(0.3)) {
      const otraVez = await hecho.hacer();
      if (error === null) expect(otraVez, donde).toBeNull();
      expect(comoTexto(await leer()), `${donde}\nonce more`).toBe(comoTexto(despues));
    }
    ahora = await leer();
  }
}

function comprobar(hecho: Hecho, error: string | null, antes: Franja[], despues: Franja[], donde: string) {
  if (error !== null) return expect(comoTexto(despues), donde).toBe(comoTexto(antes));
  const { ocupa, libera, clase, encima } = hecho;
  const clases = despues.filter(esClase);
  if (clase)
    expect(
      clases.some((f) => f.alumno_id === clase.alumno && f.inicio === clase.inicio && f.fin === (clase.fin ?? f.fin)),
      donde,
    ).toBe(true);
  expect(new Set(clases.map((f) => comoTexto([f]))).size, `${donde}\ntwice`).toBe(clases.length);
  const libres = new Set(cuantosLibres(antes.filter(esLibre)).keys());
  const yaEsta = comoTexto(antes) === comoTexto(despues);
  if (ocupa && !yaEsta) for (const t of cuantosLibres([ocupa]).keys()) libres.delete(t);
  if (libera && !yaEsta) for (const t of cuantosLibres([libera]).keys()) libres.add(t);
  const quedan = cuantosLibres(despues.filter(esLibre));
  expect([...quedan.keys()].sort(), donde).toEqual([...libres].sort());
  expect(Math.max(0, ...quedan.values()), `${donde}\nfree twice`).toBeLessThan(2);
  const nuevas = parejas(despues).filter((pareja) => !parejas(antes).includes(pareja));
  if (!encima) expect(nuevas, donde).toEqual([]);
}

it.each([...FALLARON, ...Array.from({ length: SEMILLAS }, (_, i) => i + 1)])('day %i', vivir);
