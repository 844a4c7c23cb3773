// What heads see of their schools. Nothing of it stays on the phone.
import { enInstantes, iso } from '@/agenda/datos/franjas';
import { lunesDe, rangoPulso, rangoSemana } from '@/agenda/modelo/jornada';
import { type DatosPulso, type PracticaDeAgenda, type SemanaEscuela } from '@/core/agenda';
import { estadoDemo } from '@/core/demo';
import {
  type ClaseDeProfesor,
  type CuentaDeOficina,
  type ProfesorDePanel,
  type ResumenEscuela,
  type Vehiculo,
  type VehiculoDeFlota,
} from '@/core/escuela';
import { ymdES } from '@/core/fechas';
import { normalizarMatricula } from '@/core/flota';
import { crearMemoria } from '@/core/memoria';
import { enTrozos, todas } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { enOrden } from '@/core/texto';

export const SIN_CIFRAS = 'No se han podido cargar los datos. Revisa la conexión.';

export type Panel = Readonly<{
  escuelas: readonly ResumenEscuela[];
  /** Of all these schools. */
  profesores: readonly ProfesorDePanel[];
}>;

/** The schools that the signed-in person heads. */
export const panel = crearMemoria<Panel>({
  pedir: async () => {
    const [escuelas, profesores] = await Promise.all([supabase.rpc('resumen_admin'), supabase.rpc('profesores_admin')]);
    if (escuelas.error || profesores.error) return undefined;
    return { escuelas: escuelas.data ?? [], profesores: profesores.data ?? [] };
  },
  muestra: (muestras) => muestras.panelDemo(),
});

const PRACTICA = 'id,profesor_id,alumno_id,inicio,fin,franja_id';

type Fila = Readonly<Omit<PracticaDeAgenda, 'inicio' | 'fin'> & { inicio: string; fin: string | null }>;
const aPractica = (fila: Fila): PracticaDeAgenda => ({
  ...fila,
  inicio: Date.parse(fila.inicio),
  fin: fila.fin ? Date.parse(fila.fin) : null,
});

/** Undefined when one of them could not be read. */
async function nombresDe(ids: readonly string[]): Promise<Record<string, string> | undefined> {
  const respuestas = await Promise.all(
    enTrozos([...new Set(ids)]).map((trozo) => supabase.from('alumnos').select('id,nombre,apellidos').in('id', trozo)),
  );
  if (respuestas.some(({ error }) => error)) return undefined;
  return Object.fromEntries(
    respuestas
      .flatMap(({ data }) => data ?? [])
      .map(({ id, nombre, apellidos }) => [id, [nombre, apellidos].filter(Boolean).join(' ')]),
  );
}

async function leerSemana(
  aid: string,
  { desde, hasta }: { desde: number; hasta: number },
  abiertas: readonly PracticaDeAgenda[] = [],
): Promise<SemanaEscuela | undefined> {
  const [franjas, practicas] = await Promise.all([
    todas((primera, ultima) =>
      supabase
        .from('franjas')
        .select('id,profesor_id,alumno_id,inicio,fin,estado')
        .eq('autoescuela_id', aid)
        .not('alumno_id', 'is', null)
        .gte('inicio', iso(desde))
        .lt('inicio', iso(hasta))
        .order('inicio')
        .order('id')
        .range(primera, ultima),
    ),
    todas((primera, ultima) =>
      supabase
        .from('sesiones')
        .select(PRACTICA)
        .eq('autoescuela_id', aid)
        .eq('tipo', 'practica')
        .gte('inicio', iso(desde))
        .lt('inicio', iso(hasta))
        .order('inicio')
        .order('id')
        .range(primera, ultima),
    ),
  ]);
  if (!franjas || !practicas) return undefined;
  const porId = new Map([...practicas.map(aPractica), ...abiertas].map((practica) => [practica.id, practica]));
  const dadas = [...porId.values()];
  const alumnos = await nombresDe([...franjas, ...dadas].flatMap(({ alumno_id }) => alumno_id ?? []));
  return alumnos && { franjas: franjas.map(enInstantes), practicas: dadas, alumnos };
}

/** Somebody forgot to end a class that is older. */
const ABIERTA_MS = 12 * 3_600_000;

/** Of a school's week: its Monday goes with its id. */
export const idSemana = (aid: string, lunes: number): string => `${aid}:${lunes}`;

function deSemana(id: string): { aid: string; lunes: number } {
  const [aid = '', lunes] = id.split(':');
  return { aid, lunes: Number(lunes) };
}

/** This week of a school, with the classes that are being given. */
export const pulsos = crearMemoria<DatosPulso>({
  pedir: async (id) => {
    const { aid, lunes } = deSemana(id);
    const cargado = Date.now();
    // One that began before Monday may still be going on.
    const { data, error } = await supabase
      .from('sesiones')
      .select(PRACTICA)
      .eq('autoescuela_id', aid)
      .eq('tipo', 'practica')
      .is('fin', null)
      .gte('inicio', iso(cargado - ABIERTA_MS));
    const semana = error ? undefined : await leerSemana(aid, rangoPulso(lunes), data.map(aPractica));
    return semana && { ...semana, cargado };
  },
  muestra: (muestras) => muestras.pulsoDemo(),
});

export const semanas = crearMemoria<SemanaEscuela>({
  pedir: (id) => {
    const { aid, lunes } = deSemana(id);
    return leerSemana(aid, rangoSemana(lunes));
  },
  muestra: (muestras, id) => muestras.semanaDemo(deSemana(id).lunes),
});

const VEHICULO = 'id,matricula,modelo,cambio,itv_hasta,seguro_hasta,tipo';

export const flotas = crearMemoria<readonly VehiculoDeFlota[]>({
  pedir: async (aid) => {
    const { data: vehiculos } = await supabase
      .from('vehiculos')
      .select(VEHICULO)
      .eq('autoescuela_id', aid)
      .eq('activo', true)
      .order('matricula');
    if (!vehiculos) return undefined;
    const lunes = iso(lunesDe(0, Date.now()));
    const [deLaSemana, cuentakm] = await Promise.all([
      Promise.all(
        enTrozos(vehiculos.map(({ id }) => id)).map((ids) =>
          todas((primera, ultima) =>
            supabase
              .from('sesiones')
              .select('id,vehiculo_id,metros')
              .in('vehiculo_id', ids)
              .not('fin', 'is', null)
              .gte('inicio', lunes)
              .order('id')
              .range(primera, ultima),
          ),
        ),
      ),
      Promise.all(vehiculos.map(({ id }) => leerKm(id))),
    ]);
    if (deLaSemana.includes(null)) return undefined;
    const clases = deLaSemana.flatMap((trozo) => trozo ?? []);
    return vehiculos.map((vehiculo, i) => {
      const suyas = clases.filter(({ vehiculo_id }) => vehiculo_id === vehiculo.id);
      return {
        ...vehiculo,
        km: cuentakm[i] ?? null,
        clasesSemana: suyas.length,
        kmSemana: suyas.reduce((suma, { metros }) => suma + (metros ?? 0), 0) / 1000,
      };
    });
  },
  muestra: (muestras) => muestras.vehiculosDemo(),
});

/** What its odometer said when its last class ended. */
async function leerKm(vehiculo: string): Promise<number | null> {
  const { data } = await supabase
    .from('sesiones')
    .select('km:ficha->kmFinal')
    .eq('vehiculo_id', vehiculo)
    .not('fin', 'is', null)
    .not('ficha->kmFinal', 'is', null)
    .order('inicio', { ascending: false })
    .limit(1);
  const km = data?.[0]?.km;
  return typeof km === 'number' ? km : null;
}

/** Null: it is gone. Undefined: nobody knows. */
export async function leerCoche(aid: string, id: string): Promise<Vehiculo | null | undefined> {
  const conocido = flotas.leer(aid)?.find((vehiculo) => vehiculo.id === id);
  if (conocido) return conocido;
  const { data, error } = await supabase
    .from('vehiculos')
    .select(VEHICULO)
    .eq('autoescuela_id', aid)
    .eq('id', id)
    .maybeSingle();
  return error ? undefined : data;
}

const SIN_GUARDAR = 'No se ha podido guardar. Revisa la conexión.';
const REPETIDA = '23505';

/**
 * Answers what went wrong, or null. Of a vehicle that exists only what differs from `antes` is written: another head may
 * have changed the rest meanwhile.
 */
export async function guardarCoche(
  aid: string,
  { matricula, modelo, ...datos }: Omit<Vehiculo, 'id'>,
  antes?: Vehiculo,
): Promise<string | null> {
  if (estadoDemo().muestras) return 'En el tutorial no se guarda nada: los coches son de ejemplo.';
  const fila = { ...datos, matricula: normalizarMatricula(matricula), modelo: modelo?.trim() || null };
  const cambios = antes && distinto(antes, fila);
  if (cambios && !Object.keys(cambios).length) return null;
  const tabla = supabase.from('vehiculos');
  const { data, error } = await (cambios
    ? tabla.update(cambios).eq('id', antes.id).eq('autoescuela_id', aid).select(VEHICULO)
    : tabla.insert({ ...fila, autoescuela_id: aid }).select(VEHICULO));
  if (error) return error.code === REPETIDA ? 'Ya hay un vehículo con esa matrícula' : SIN_GUARDAR;
  const guardado = data[0];
  if (!guardado) return 'Este vehículo ya no está en tu autoescuela.';
  ponerEnFlota(aid, guardado);
  void flotas.recargar(aid);
  return null;
}

/** The fields of `ahora` that `antes` has otherwise. */
const distinto = <T extends object>(antes: T, ahora: Partial<T>): Partial<T> =>
  Object.fromEntries(Object.entries(ahora).filter(([campo, valor]) => valor !== antes[campo as keyof T])) as Partial<T>;

/** Whoever opens the vehicle again before the server has told the fleet anew must not start from the old values. */
function ponerEnFlota(aid: string, coche: Vehiculo): void {
  const flota = flotas.leer(aid);
  if (!flota) return;
  const antes = flota.find(({ id }) => id === coche.id) ?? { km: null, clasesSemana: 0, kmSemana: 0 };
  const otros = flota.filter(({ id }) => id !== coche.id);
  flotas.poner(
    aid,
    enOrden([...otros, { ...antes, ...coche }], ({ matricula }) => matricula),
  );
}

export const oficinas = crearMemoria<CuentaDeOficina>({
  pedir: async (aid) => {
    const { data, error } = await supabase.rpc('cuenta_oficina', { p_autoescuela: aid });
    if (error) return undefined;
    const cuenta = data?.[0];
    return {
      existe: !!cuenta,
      usuario: cuenta?.nickname ?? null,
      activa: cuenta?.estado === 'activo',
      ultimaEntrada: cuenta?.ultima_entrada ? Date.parse(cuenta.ultima_entrada) : null,
    };
  },
  muestra: (muestras) => muestras.oficinaDemo(),
});

/** The classes that a teacher gave, whole days. Null when they could not be read. */
export async function agendaProfesor(
  profesor: string,
  desde: number,
  hasta: number,
): Promise<readonly ClaseDeProfesor[] | null> {
  const { muestras } = estadoDemo();
  if (muestras) return muestras.agendaDemo(desde, hasta);
  return todas((primera, ultima) =>
    supabase
      .rpc('agenda_profesor', { p_profesor: profesor, p_desde: ymdES(desde), p_hasta: ymdES(hasta) })
      .order('inicio')
      .order('sesion_id')
      .range(primera, ultima),
  );
}

export type AvisoDireccion = Readonly<{ id: string; texto: string; creado_en: string }>;

/** What the platform has to tell the heads of a school, the newest first. */
export const avisosDireccion = crearMemoria<readonly AvisoDireccion[]>({
  pedir: async (aid) => {
    const { data } = await supabase
      .from('avisos_direccion')
      .select('id,texto,creado_en')
      .eq('autoescuela_id', aid)
      .is('visto_en', null)
      .order('creado_en', { ascending: false });
    return data ?? undefined;
  },
  muestra: () => [],
});

export async function marcarAvisoVisto(id: string): Promise<boolean> {
  const { data } = await supabase
    .from('avisos_direccion')
    .update({ visto_en: iso(Date.now()) })
    .eq('id', id)
    .select('id');
  return !!data?.length;
}
