// What the student app shows of the signed-in student.
import { programarAvisosAlumno } from './avisos';
import { esDemo } from './demo';
import { leerGravedad, leerHabitos, leerPista, leerTraza } from './formas';
import { crearMemoria, PROPIO, useMemoria } from './memoria';
import { miFicha } from './miFicha';
import { type Modulos } from './modulos';
import { type Gravedad, type PistaClase, type PuntoGps } from './registros';
import { supabase } from './supabase';

/** A finished class. Instants are texts, as the server sends them. */
export type ClaseDelAlumno = Readonly<{
  id: string;
  inicio: string;
  fin: string;
  metros: number;
  profesor: string | null;
  /** The teacher's note for the student. */
  para_alumno?: string | null;
  firmada: boolean;
  /** Habits to work on; null when the teacher has not looked at them. */
  habitos: readonly string[] | null;
  prueba?: string | null;
  pista?: PistaClase | null;
  eventos: readonly FaltaDelAlumno[];
}>;

export type FaltaDelAlumno = Readonly<{
  id: string;
  t: string;
  lat: number;
  lng: number;
  /** Code of the catalogue; empty while nobody said which. */
  tipo: string;
  gravedad: Gravedad | '' | null;
  nota: string | null;
}>;

/** The classes that the student has bought, and those that used them. */
export type DatosTickets = Readonly<{
  /** Negative: a correction. `fecha` begins with the day. */
  bonos: readonly Readonly<{ clases: number; fecha: string }>[];
  /** Classes from before the school used the app. */
  antes: number;
  clases: readonly Readonly<{
    id: string;
    inicio: string;
    fin: string;
    /** Tickets that it used. */
    vale: number;
    profesor: string;
    /** By the student. */
    firmada: boolean;
  }>[];
}>;

const SIN_MODULOS: Modulos = {};

// The reminders follow the record.
miFicha.cambio.suscribir(() => void programarAvisosAlumno());

/** What the student's school has switched on, as the last record says. */
export const useModulosAlumno = (): Modulos => useMemoria(miFicha, PROPIO).datos?.modulos ?? SIN_MODULOS;

/** The newest first. */
export const misClases = crearMemoria<readonly ClaseDelAlumno[]>({
  clave: () => 'ae_alumno_clases',
  pedir: async () => {
    const { data, error } = await supabase.rpc('mis_clases');
    if (error) return undefined;
    return (data ?? []).map((clase) => ({
      ...clase,
      habitos: leerHabitos(clase.habitos) ?? null,
      pista: leerPista(clase.pista),
      eventos: clase.eventos.map((falta) => ({ ...falta, gravedad: leerGravedad(falta.gravedad) })),
    }));
  },
  muestra: (muestras) => muestras.clasesAlumnoDemo(),
});

/** Null: the school has booked no vouchers. */
export const misTickets = crearMemoria<DatosTickets | null>({
  clave: () => 'ae_alumno_tickets',
  pedir: async () => {
    const { data, error } = await supabase.rpc('mis_tickets');
    return error ? undefined : data;
  },
  muestra: () => null,
});

/** The tracks of classes, by their id; empty when a class has none. */
export const rutas = crearMemoria<readonly PuntoGps[]>({
  clave: (id) => `ae_alumno_ruta:${id}`,
  pedir: async (id) => {
    const { data, error } = await supabase.rpc('mi_clase', { p_sesion: id });
    return error ? undefined : leerTraza(data?.puntos);
  },
  muestra: (muestras, id) => (esDemo(id) ? muestras.rutaClaseDemo(id) : undefined),
});

/** A finished class keeps its track: it is asked for until there is one. */
export async function cargarRuta(id: string): Promise<readonly PuntoGps[] | undefined> {
  const guardada = rutas.leer(id);
  return guardada?.length ? guardada : rutas.cargar(id);
}
