import { type SupabaseClient } from '@supabase/supabase-js';
import { enTrozos, leerTodas, LIMITE_PETICION, PAGINA, type Fallo } from '@/core/peticiones';
import { type Repo } from '@/core/repo';
import { type Cola } from './cola';
import { type Puesto } from './envio';
import {
  COLUMNAS_SESION,
  filaAAlumno,
  filaANota,
  filasASesion,
  type FilaAlumno,
  type FilaEvento,
  type FilaNota,
  type FilaSesion,
} from './filas';
import { type Descarga } from './fusion';
import { trasFallo, type Marcha } from './marcha';

type Piezas = {
  supabase: SupabaseClient;
  repo: Repo;
  cola: Cola;
  marcha: Marcha;
  /** The office has moved this teacher to another school. */
  alMudarse: (escuela: string) => void;
};

/** Brings what the school changed since the last time, and drops what it no longer has. */
export function crearBajada({
  supabase,
  repo,
  cola,
  marcha,
  alMudarse,
}: Piezas): (puesto: Puesto) => Promise<Fallo | null> {
  return async function bajar({ yo, escuela }) {
    if (!escuela) return null;
    const sigue = marcha.seguir();
    const marca = marcha.marca();
    const tocados = new Set<string>();
    const anotar = () => cola.leer().forEach(({ tabla, id }) => tocados.add(tabla + id));
    anotar();
    const dejar = cola.cambio.suscribir(anotar);
    try {
      marcha.publicar({ fase: 'sincronizando' });
      const inicio = performance.now();
      const [suya, leido] = await Promise.all([escuelaDe(supabase, yo), leer(supabase, escuela, marca.desde)]);
      if (!sigue()) {
        marcha.publicar({ fase: 'reposo' });
        return null;
      }
      if (suya && suya !== escuela) {
        // The old school shows this teacher nothing any more, which is not to say that it has no students.
        alMudarse(suya);
        marcha.situar(suya);
        return await bajar({ yo, escuela: suya });
      }
      if (leido.fallo) {
        marcha.publicar(trasFallo(leido.fallo));
        return leido.fallo;
      }

      repo.fusionar(leido.descarga, (tabla, id) => tocados.has(tabla + id), yo);
      if (leido.ultimo) {
        // The lists were read side by side: a row may have changed between two of them, or just before, while its own
        // change from here was still under way.
        const margen = performance.now() - inicio + LIMITE_PETICION;
        marca.mover(new Date(Date.parse(leido.ultimo) - margen).toISOString());
      }
      marcha.publicar({ ...trasFallo(null), online: true });
      return null;
    } finally {
      dejar();
    }
  };
}

/** Null when it could not be read, or there is none. */
async function escuelaDe(supabase: SupabaseClient, yo: string): Promise<string | null> {
  const { data } = await supabase.from('perfiles').select('autoescuela_id').eq('id', yo).maybeSingle();
  return data?.autoescuela_id ?? null;
}

/** Before every other id. */
const NINGUNO = '00000000-0000-0000-0000-000000000000';

/** A server without notes. Any other failure means that there may be some. */
const SIN_NOTAS = ['42P01', '42703', 'PGRST200', 'PGRST205'];

/** `ultimo`: the latest change read; null when there was none, or when notes may be missing. */
type Leido = { descarga: Descarga; ultimo: string | null; fallo?: undefined } | { fallo: Fallo };

async function leer(supabase: SupabaseClient, escuela: string, desde: string): Promise<Leido> {
  const cambiadas = ['actualizado_en', 'gt', desde] as const;
  const sinFin = ['fin', 'is', null] as const;
  const lista = <T>(tabla: string, columnas: string, clave: keyof T & string, filtro?: Filtro) =>
    leerTodas<T>((_desde, _hasta, ultima) => {
      const consulta = supabase
        .from(tabla)
        .select(columnas)
        .eq('autoescuela_id', escuela)
        .gt(clave, ultima?.[clave] ?? NINGUNO)
        .order(clave)
        .limit(PAGINA);
      return filtro ? consulta.filter(...filtro) : consulta;
    });

  const [alumnos, sesiones, notas, idsAlumnos, idsSesiones, abiertas] = await Promise.all([
    lista<FilaAlumno>('alumnos', '*', 'id', cambiadas),
    lista<FilaSesion>('sesiones', COLUMNAS_SESION, 'id', cambiadas),
    lista<FilaNota>('notas_clase', '*,autor:perfiles(nombre)', 'sesion_id', cambiadas),
    lista<ConId>('alumnos', 'id', 'id'),
    lista<ConId>('sesiones', 'id', 'id'),
    lista<ConId>('sesiones', 'id', 'id', sinFin),
  ]);
  if (alumnos.fallo) return alumnos;
  if (sesiones.fallo) return sesiones;
  if (idsAlumnos.fallo) return idsAlumnos;
  if (idsSesiones.fallo) return idsSesiones;
  if (abiertas.fallo) return abiertas;
  const eventos = await leerEventos(
    supabase,
    sesiones.filas.map(({ id }) => id),
  );
  if (eventos.fallo) return eventos;

  const filasNotas = notas.filas ?? [];
  const faltanNotas = notas.fallo && !SIN_NOTAS.includes(notas.fallo.code);
  const ids = (filas: readonly ConId[]) => new Set(filas.map(({ id }) => id));
  return {
    descarga: {
      alumnos: alumnos.filas.map(filaAAlumno),
      sesiones: sesiones.filas.map((fila) => filasASesion(fila, eventos.filas.get(fila.id) ?? [])),
      notas: new Map(filasNotas.map((fila) => [fila.sesion_id, filaANota(fila)])),
      idsAlumnos: ids(idsAlumnos.filas),
      idsSesiones: ids(idsSesiones.filas),
      abiertas: ids(abiertas.filas),
    },
    ultimo: faltanNotas
      ? null
      : [...alumnos.filas, ...sesiones.filas, ...filasNotas].reduce<string | null>(
          (mayor, { actualizado_en: en }) => (mayor && mayor > en ? mayor : en),
          null,
        ),
  };
}

type ConId = { id: string };
type Filtro = readonly [columna: string, operador: string, valor: string | null];

/** The faults of some classes, by class, as they happened. */
async function leerEventos(supabase: SupabaseClient, sesiones: readonly string[]) {
  const filas = new Map<string, FilaEvento[]>();
  for (const trozo of enTrozos(sesiones)) {
    const eventos = await leerTodas<FilaEvento>((_desde, _hasta, ultima) =>
      supabase
        .from('eventos')
        .select('*')
        .in('sesion_id', trozo)
        .gt('id', ultima?.id ?? NINGUNO)
        .order('id')
        .limit(PAGINA),
    );
    if (eventos.fallo) return eventos;
    for (const evento of eventos.filas.sort((a, b) => Date.parse(a.t) - Date.parse(b.t))) {
      const suyos = filas.get(evento.sesion_id);
      if (suyos) suyos.push(evento);
      else filas.set(evento.sesion_id, [evento]);
    }
  }
  return { filas, fallo: null };
}
