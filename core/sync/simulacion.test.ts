// Several phones of one school, driven at random: changes, dead spots, lost answers, an app that dies between two
// writes. Each seed is a course of events of its own. Whatever happened, in the end everybody knows the same, and
// nothing that somebody did is gone unless something later undid it.
import { afterAll, beforeAll, expect, it } from 'vitest';
import { abrirBackend, CLAVE_ANON, type BackendDePruebas } from '@/backend/pruebas';
import { type AlumnoLocal, type SesionLocal } from '@/core/registros';
import { type Repo } from '@/core/repo';
import { uuid } from '@/core/uuid';
import { type OpCola } from './cola';
import { encender, respiro, type Telefono } from './pruebas';

/** `SEMILLAS=2000` looks further afield. */
const SEMILLAS = Number(process.env.SEMILLAS ?? 200);
/**
 * They stay in any case, for they found a finished class that reached a second phone before its faults did, a deleted
 * class that came back half empty, and a note lost because a longer one began like it.
 */
const FALLARON = [15, 103, 1111];
const PASOS = 60;
const CAMPOS = ['dni', 'email', 'poblacion', 'notas'] as const;

let backend: BackendDePruebas;

beforeAll(async () => {
  backend = await abrirBackend({ semilla: false });
  // All that ever happened to a record, and a rule that refuses some classes.
  await backend.sql('create table historia (n serial, id uuid, fila jsonb)');
  await backend.sql(`create index on historia ((fila ->> 'autoescuela_id'))`);
  await backend.sql(`create function anotar() returns trigger language plpgsql security definer as $$ begin
    if tg_op = 'DELETE' then
      insert into historia (id) values ((to_jsonb(old) ->> tg_argv[0])::uuid);
    else
      if to_jsonb(new) ->> 'nombre' like 'rechazada%' then
        raise exception 'It violates a rule.' using errcode = '23514';
      end if;
      insert into historia (id, fila) values ((to_jsonb(new) ->> tg_argv[0])::uuid, to_jsonb(new));
    end if;
    return null;
  end $$`);
  for (const [tabla, clave] of Object.entries({ alumnos: 'id', sesiones: 'id', notas_clase: 'sesion_id' })) {
    await backend.sql(`create trigger historia after insert or update or delete on ${tabla}
      for each row execute function anotar('${clave}')`);
  }
});
afterAll(() => backend.cerrar());

/** The same numbers for the same seed. */
function crearAzar(semilla: number) {
  let estado = semilla;
  const siguiente = () => {
    estado = (estado + 0x6d2b79f5) | 0;
    let t = Math.imul(estado ^ (estado >>> 15), 1 | estado);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
  const hasta = (n: number) => Math.floor(siguiente() * n);
  return {
    hasta,
    si: (p: number) => siguiente() < p,
    uno: <T>(de: readonly T[]): T | undefined => de[hasta(de.length)],
  };
}
type Azar = ReturnType<typeof crearAzar>;

/** Something that somebody did to a field of a record. `valor` null: to the whole of it, that was deleted. */
type Hecho = { quien: Telefono | null; id: string; campo: string; valor: string | null };
type Acto = (telefono: Telefono, azar: Azar, valor: string) => Omit<Hecho, 'quien'>[];

const esSuya = (sesion: SesionLocal, yo: string) => sesion.fin !== null && (sesion.profesorId ?? yo) === yo;
const borrado = ({ id }: { id: string }) => ({ id, campo: 'todo', valor: null });

const crearAlumno: Acto = ({ app }, _azar, valor) => {
  const { id } = app.repo.crearAlumno({ nombre: valor, apellidos: 'Gil' });
  return [{ id, campo: 'nombre', valor }];
};
const cambiarAlumno: Acto = ({ app }, azar, valor) => {
  const alumno = azar.uno(app.repo.listarAlumnos());
  const campo = azar.uno(CAMPOS);
  if (!alumno || !campo) return [];
  app.repo.actualizarAlumno(alumno.id, { [campo]: valor });
  return [{ id: alumno.id, campo, valor }];
};
const borrarAlumno: Acto = ({ app }, azar) => {
  const alumno = azar.uno(app.repo.listarAlumnos());
  if (!alumno || azar.si(0.8)) return [];
  const suyas = app.repo.listarSesionesDe(alumno.id);
  app.repo.borrarAlumno(alumno.id);
  return [alumno, ...suyas].map(borrado);
};
/** Starts a class, drives on, or ends it. Each point of the track comes with a fault. */
const conducir: Acto = ({ app: { repo } }, azar, valor) => {
  const ahora = Date.now();
  const abierta = repo.todasLasSesiones().find((s) => s.fin === null && s.actualizadoEn === undefined);
  if (!abierta) {
    const alumnoId = repo.todasLasSesiones().length < 5 && azar.uno(repo.listarAlumnos())?.id;
    const nueva = { id: uuid(), tipo: 'practica', inicio: ahora, fin: null, metros: 0, puntos: [], eventos: [] };
    if (alumnoId) repo.guardarBorradorSesion({ ...nueva, alumnoId });
    return [];
  }
  const lugar = { t: ahora, lat: 41.6 + azar.hasta(1000) / 1e4, lng: -0.88 };
  const falta = { ...lugar, id: uuid(), tipo: 'ceda', gravedad: 'L', nota: '', origen: 'directo' } as const;
  const sesion: SesionLocal = {
    ...abierta,
    puntos: [...abierta.puntos, { ...lugar, acc: 5 }],
    eventos: [...abierta.eventos, falta],
  };
  if (azar.si(0.3)) repo.guardarBorradorSesion(sesion);
  else if (azar.si(0.4)) repo.guardarSesion(sesion);
  else {
    repo.guardarSesion({ ...sesion, fin: ahora + 1000, nombre: valor });
    return [{ id: sesion.id, campo: 'nombre', valor }];
  }
  return [];
};
const firmarClase: Acto = ({ app, puesto }, azar, valor) => {
  const sesion = azar.uno(app.repo.todasLasSesiones().filter((s) => esSuya(s, puesto.yo)));
  if (!sesion) return [];
  const nombre = azar.si(0.04) ? `rechazada ${valor}` : valor;
  app.repo.guardarSesion({ ...sesion, nombre, ficha: { kmInicial: 1, firmaAlumno: { trazo: 'M 1 2', en: 3 } } });
  return [{ id: sesion.id, campo: 'nombre', valor: nombre }];
};
const anotarClase: Acto = ({ app, puesto: { yo } }, azar, valor) => {
  const sesion = azar.uno(app.repo.todasLasSesiones().filter(({ nota }) => (nota?.autorId ?? yo) === yo));
  if (!sesion) return [];
  app.repo.guardarNota(sesion.id, { texto: valor, autorId: yo, en: 1 });
  return [{ id: sesion.id, campo: 'texto', valor }];
};
const borrarClase: Acto = ({ app, puesto }, azar) => {
  const sesion = azar.uno(app.repo.todasLasSesiones().filter((s) => esSuya(s, puesto.yo)));
  if (!sesion || azar.si(0.7)) return [];
  app.repo.borrarSesion(sesion.id);
  return [borrado(sesion)];
};
const ACTOS = [
  crearAlumno,
  cambiarAlumno,
  cambiarAlumno,
  borrarAlumno,
  conducir,
  conducir,
  conducir,
  conducir,
  firmarClase,
  firmarClase,
  anotarClase,
  anotarClase,
  anotarClase,
  borrarClase,
];

/** Whether a phone that died in the act had got as far as storing it. */
function consta({ app: { repo } }: Telefono, { id, campo, valor }: Omit<Hecho, 'quien'>): boolean {
  const alumno = repo.obtenerAlumno(id);
  const sesion = repo.obtenerSesion(id);
  if (valor === null) return !alumno && !sesion;
  if (campo === 'texto') return sesion?.nota?.texto === valor;
  return (alumno?.[campo as keyof AlumnoLocal] ?? sesion?.nombre) === valor;
}

/** The office changes the students of the school while the phones are out. */
async function enOficina(escuela: string, azar: Azar, valor: string, id?: string): Promise<Omit<Hecho, 'quien'>[]> {
  if (!id || azar.si(0.2)) {
    const nuevo = uuid();
    await backend.sql('insert into alumnos (id, autoescuela_id, nombre) values ($1, $2, $3)', [nuevo, escuela, valor]);
    return [{ id: nuevo, campo: 'nombre', valor }];
  }
  if (azar.si(0.2)) {
    const sinClases = 'not exists (select from sesiones where alumno_id = $1)';
    await backend.sql(`delete from alumnos where id = $1 and ${sinClases}`, [id]);
    return [];
  }
  const campo = azar.uno(CAMPOS) ?? 'dni';
  const tocadas = await backend.sql(`update alumnos set ${campo} = $2 where id = $1 returning id`, [id, valor]);
  return tocadas.length ? [{ id, campo, valor }] : [];
}

/** An hour goes by, unless something is on its way: no request lasts that long. */
async function pasaUnaHora(escuela: string, telefonos: readonly Telefono[]): Promise<void> {
  await respiro();
  if (telefonos.some(({ red }) => red.peticiones.length)) return;
  const tablas = ['alumnos', 'sesiones', 'notas_clase'].map(
    (tabla) => `update ${tabla} set actualizado_en = actualizado_en - interval '1 hour'
      where autoescuela_id = '${escuela}';`,
  );
  await backend.sql(`do $$ begin set local session_replication_role = replica; ${tablas.join(' ')} end $$`);
  for (const { disco } of telefonos) {
    const marca = JSON.parse(disco.get('ae_marca_sync') ?? 'null') as { hasta: string } | null;
    if (!marca || Date.parse(marca.hasta) === 0) continue;
    disco.set(
      'ae_marca_sync',
      JSON.stringify({ ...marca, hasta: new Date(Date.parse(marca.hasta) - 3_600_000).toISOString() }),
    );
  }
}

async function abrirEscuela(azar: Azar) {
  const escuela = uuid();
  await backend.sql(`insert into autoescuelas (id, nombre) values ($1, 'Simulada')`, [escuela]);
  const profesores = await Promise.all(
    Array.from({ length: 1 + azar.hasta(2) }, async () => {
      const id = uuid();
      await backend.sql(`insert into auth.users (id, email, encrypted_password) values ($1, $2, '')`, [
        id,
        `${id}@example.com`,
      ]);
      await backend.sql(`insert into perfiles (id, autoescuela_id, nombre, rol) values ($1, $2, 'Ana', 'profesor')`, [
        id,
        escuela,
      ]);
      const { data } = await (await backend.cliente(id)).auth.getSession();
      return { id, ficha: data.session?.access_token ?? '' };
    }),
  );
  // Two students and a class of each, that everybody knows when the story begins.
  await backend.sql(
    `with a as (
      insert into alumnos (id, autoescuela_id, nombre) select gen_random_uuid(), $1, 'Alumno ' || i
      from generate_series(1, 2) i returning id, nombre
    )
    insert into sesiones (autoescuela_id, alumno_id, profesor_id, inicio, fin, metros)
    select $1, id, $2, now() - right(nombre, 1)::int * interval '1 day', now(), 5000 from a`,
    [escuela, profesores[0]?.id],
  );
  const nuevoTelefono = () => {
    const { id, ficha } = azar.uno(profesores) ?? { id: '', ficha: '' };
    return encender(backend.url, CLAVE_ANON, ficha, { yo: id, escuela });
  };
  return { escuela, nuevoTelefono };
}

/** The server has a reason: the rule above. */
const esNegado = ({ id }: OpCola, repo: Repo) => repo.obtenerSesion(id)?.nombre?.startsWith('rechazada');

/** Classes, the phone that recorded each, and how many faults it noted. */
type Grabadas = Map<string, { por: Telefono; faltas: number }>;

/** One course of events, until everything has come to rest. */
async function vivir(semilla: number): Promise<void> {
  const azar = crearAzar(semilla);
  const { escuela, nuevoTelefono } = await abrirEscuela(azar);
  const telefonos = Array.from({ length: 2 + Math.floor(azar.hasta(5) / 2) }, nuevoTelefono);
  const hechos: Hecho[] = [];
  const grabadas: Grabadas = new Map();
  for (const { app, red } of telefonos) {
    await app.sync.bajarCambios();
    red.retener = true;
  }

  for (let paso = 0; paso < PASOS; paso++) {
    const telefono = azar.uno(telefonos)!;
    const { app, red } = telefono;
    const valor = `v${paso}`;
    if (azar.si(0.05)) app.proceso.leQuedan = azar.hasta(6);

    let nuevos: Omit<Hecho, 'quien'>[] = [];
    const que = azar.hasta(100);
    if (que < 55) nuevos = azar.uno(ACTOS)!(telefono, azar, valor);
    else if (que < 65) {
      const id = azar.uno(app.repo.listarAlumnos())?.id;
      hechos.push(...(await enOficina(escuela, azar, valor, id)).map((hecho) => ({ ...hecho, quien: null })));
    } else if (que < 72) telefono.ponerRed(!red.hay);
    else if (que < 88) void app.sync.subirPendientes();
    else if (que < 96) void app.sync.bajarCambios();
    else await pasaUnaHora(escuela, telefonos);
    await respiro();

    for (const t of telefonos) {
      for (const peticion of t.red.peticiones.splice(0)) {
        if (azar.si(0.4)) t.red.peticiones.push(peticion);
        else if (!t.red.hay || azar.si(0.06)) peticion.sePierde();
        else if (azar.si(0.07)) await peticion.pierdeLaRespuesta();
        else await peticion.llega();
      }
      if (t.app.proceso.vivo) continue;
      // What had left the phone may still arrive.
      for (const peticion of t.red.peticiones.splice(0)) if (azar.si(0.5)) await peticion.pierdeLaRespuesta();
      t.reiniciar();
      t.ponerRed(t.red.hay);
      if (t === telefono) nuevos = nuevos.filter((hecho) => consta(t, hecho));
    }
    hechos.push(...nuevos.map((hecho) => ({ ...hecho, quien: telefono })));
    for (const s of telefono.app.repo.todasLasSesiones()) {
      if (s.actualizadoEn === undefined) grabadas.set(s.id, { por: telefono, faltas: s.eventos.length });
    }
  }

  // The network is back for good and the last classes end.
  for (const telefono of telefonos) {
    const { red } = telefono;
    telefono.app.proceso.leQuedan = Infinity;
    if (!telefono.app.proceso.vivo) telefono.reiniciar();
    red.retener = false;
    for (const peticion of red.peticiones.splice(0)) await peticion.llega();
    telefono.ponerRed(true);
    const { repo } = telefono.app;
    for (const s of repo.todasLasSesiones()) {
      if (s.fin === null && grabadas.get(s.id)?.por === telefono) repo.guardarSesion({ ...s, fin: s.inicio + 5000 });
    }
  }
  const descansa = ({ app }: Telefono) => app.cola.leer().every((op) => esNegado(op, app.repo));
  for (let vuelta = 0; vuelta < 2 || (vuelta < 5 && !telefonos.every(descansa)); vuelta++) {
    // Some changes only give way after six refusals.
    for (const t of telefonos) for (let i = 0; i < 6 && !descansa(t); i++) await t.app.sync.subirPendientes();
    for (const t of telefonos) await t.app.sync.bajarCambios();
  }
  await comprobar(telefonos, nuevoTelefono(), hechos, grabadas);
}

async function comprobar(telefonos: Telefono[], nuevo: Telefono, hechos: Hecho[], grabadas: Grabadas) {
  const pendientes = telefonos.flatMap(({ app }) => app.cola.leer().map((op) => ({ op, repo: app.repo })));
  expect(pendientes.filter(({ op, repo }) => !esNegado(op, repo)).map(({ op }) => op)).toEqual([]);
  const rechazadas = new Set(pendientes.map(({ op }) => op.id));

  // A phone that was never there sees what the server has.
  await nuevo.app.sync.bajarCambios();
  const foto = ({ app: { repo } }: Telefono) => ({
    alumnos: [...repo.listarAlumnos()].sort((a, b) => (a.id < b.id ? -1 : 1)),
    sesiones: repo
      .todasLasSesiones()
      .filter(({ id }) => !rechazadas.has(id))
      // The hours that went by have moved these on.
      .map((s) => ({ ...s, actualizadoEn: 0, nota: s.nota && { ...s.nota, en: 0 } }))
      .sort((a, b) => (a.id < b.id ? -1 : 1)),
  });
  for (const telefono of telefonos) expect(foto(telefono)).toEqual(foto(nuevo));

  const ids = `{${[...new Set(hechos.map(({ id }) => id))].join()}}`;
  const historia = new Map<string, (Record<string, unknown> | null)[]>();
  for (const { id, fila } of await backend.sql(
    `select id, fila from historia where id = any ($1) or fila ->> 'autoescuela_id' = $2 order by n`,
    [ids, nuevo.puesto.escuela],
  )) {
    historia.set(id ?? '', [...(historia.get(id ?? '') ?? []), JSON.parse(fila ?? 'null')]);
  }
  /** A note on a class that had a colleague's by then. */
  const enApuntes = (valor: string | null) =>
    [...historia.values()].flat().some((fila) => new RegExp(`: ${valor}$`, 'm').test(String(fila?.notas)));
  /** A deletion that the server refused: everybody has the record again. */
  const devuelto = (id: string, yo?: string) =>
    nuevo.app.repo.obtenerAlumno(id) ?? (nuevo.app.repo.obtenerSesion(id)?.profesorId ?? yo) !== yo;
  const perdidos = hechos.filter(({ quien, id, campo, valor }, i) => {
    const filas = historia.get(id) ?? [];
    if (filas.includes(null) || rechazadas.has(id)) return false;
    if (valor === null) return filas.length && !devuelto(id, quien?.puesto.yo);
    const despues = hechos.slice(i + 1).filter((h) => h.quien === quien && h.id === id);
    if (despues.some((h) => h.campo === campo || !h.valor)) return false;
    return !filas.some((fila) => fila?.[campo] === valor) && !(campo === 'texto' && enApuntes(valor));
  });
  expect(perdidos.map(({ quien: _, ...hecho }) => hecho)).toEqual([]);

  // Nobody empties what somebody else filled in.
  const vaciados = [...historia].flatMap(([id, filas]) =>
    CAMPOS.filter((campo) => filas.some((fila, i) => fila && fila[campo] === null && filas[i - 1]?.[campo])).map(
      (campo) => ({ id, campo }),
    ),
  );
  expect(vaciados).toEqual([]);

  // Classes are there whole; every point of the track came with a fault. One that was deleted while another phone
  // changed it comes back without its track.
  const clases = await backend.sql(
    `select id, json_array_length(puntos) as puntos, (select count(*) from eventos where sesion_id = s.id) as faltas
    from sesiones s where id = any ($1)`,
    [ids],
  );
  const partidas = clases.filter(
    ({ id, ...c }) =>
      id &&
      !rechazadas.has(id) &&
      !historia.get(id)?.includes(null) &&
      (c.puntos !== c.faltas || c.faltas !== String(grabadas.get(id)?.faltas ?? 0)),
  );
  expect(partidas).toEqual([]);
}

it.each([...new Set([...FALLARON, ...Array.from({ length: SEMILLAS }, (_, i) => i + 1)])])('seed %i', vivir, 20_000);
