import { crearAjuste } from './ajuste';
import { escribirJSON, leerJSON } from './kv';
import { type Modulos } from './modulos';

/** What the student app knows of its student. Instants are texts, as the server sends them. */
export type MiFichaAlumno = Readonly<{
  alumno: Readonly<{
    id: string;
    nombre: string;
    apellidos: string;
    /** Day on which the training ended. */
    fecha_fin: string | null;
    resultado_final: 'apto' | 'abandono' | null;
    apto_examen: boolean;
  }>;
  /** Name of the school. */
  autoescuela: string;
  profesor?: string | null;
  profesor_id?: string | null;
  profesores?: readonly ProfesorDelAlumno[];
  /** The next one first. */
  proximas: readonly ProximaClase[];
  /** The school's rules for booking, as the office left them. */
  reglas?: unknown;
  modulos?: Modulos | null;
  clases: Readonly<{ dadas?: number | null; pagadas?: number | null }>;
  /** The next call, or the last one. `fecha` begins with the day. */
  examen: Readonly<{ fecha: string; resultado: string; prueba: string }> | null;
}>;

export type ProfesorDelAlumno = Readonly<{ id: string; nombre: string; principal: boolean }>;

export type ProximaClase = Readonly<{
  /** The slot of the agenda. */
  id?: string;
  inicio: string;
  fin: string;
  profesor?: string | null;
  /** The student booked it himself. */
  reservada: boolean;
}>;

const CLAVE = 'ae_alumno_ficha';

/** The record of last time: undefined before the first, null when the school has no student app. */
export const miFicha = crearAjuste<MiFichaAlumno | null | undefined>(
  () => leerJSON(CLAVE, undefined),
  (ficha) => escribirJSON(CLAVE, ficha),
);

export function profesoresDe(ficha: MiFichaAlumno | null | undefined): readonly ProfesorDelAlumno[] {
  if (ficha?.profesores?.length) return ficha.profesores;
  if (!ficha?.profesor_id) return [];
  return [{ id: ficha.profesor_id, nombre: ficha.profesor || 'Tu profesor', principal: true }];
}
