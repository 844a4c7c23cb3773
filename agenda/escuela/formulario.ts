// A class as a head writes it down.
import { MINUTO, minutosDe } from '@/agenda/modelo/tramos';
import { type Franja } from '@/core/agenda';
import { fechaATexto, leerFecha, leerHora } from '@/core/escrito';
import { deYmdES, horaES, ymdES } from '@/core/fechas';
import { type ClaseAGuardar, type OpcionesClase } from './datos';

export type FormularioClase = Readonly<{
  profesor: string;
  /** Null: a free slot. */
  alumno: string | null;
  coche: string | null;
  fecha: string;
  hora: string;
  /** Null: nobody has said how long it is. */
  minutos: string | null;
  /** Null: nobody has written one. */
  nota: string | null;
}>;

/** `dia`: the one that the screen shows. */
export const desdeFranja = (
  franja: Franja | undefined,
  dia: number,
  { profesores }: Pick<OpcionesClase, 'profesores'>,
): FormularioClase => ({
  profesor: franja?.profesor_id ?? profesores[0]?.id ?? '',
  alumno: franja?.alumno_id ?? null,
  coche: franja?.vehiculo_id ?? null,
  fecha: fechaATexto(ymdES(franja?.inicio ?? dia)),
  hora: franja ? horaES(franja.inicio) : '',
  minutos: null,
  nota: null,
});

/** Until somebody says how long it is. A free slot stays whole until it gets a student, who takes a usual class of it. */
export function minutosSupuestos(alumno: string | null, franja: Franja | undefined, defecto: number): string {
  const suyos = franja ? minutosDe(franja) : defecto;
  return String(alumno && !franja?.alumno_id ? Math.min(suyos, defecto) : suyos);
}

/** Until somebody writes one. What was noted for a student is nothing for the next. */
export const notaSupuesta = (alumno: string | null, franja: Franja | undefined): string =>
  (!franja?.alumno_id || franja.alumno_id === alumno ? franja?.nota : null) ?? '';

const MAXIMO = 14 * 60;

function leerMinutos(escrito: string): number | null {
  const minutos = /^\d+$/.test(escrito.trim()) ? Number(escrito) : 0;
  return minutos >= 5 && minutos <= MAXIMO ? minutos : null;
}

/** The slot that it describes, or what is still wrong with it. `esta`: the one that it changes, or a new one's name. */
export function leerClase(
  escrito: FormularioClase & { minutos: string; nota: string },
  esta: Pick<Franja, 'id' | 'actualizado_en'>,
): ClaseAGuardar | string {
  const fecha = leerFecha(escrito.fecha);
  const hora = leerHora(escrito.hora);
  const minutos = leerMinutos(escrito.minutos);
  if (!escrito.profesor) return 'Elige el profesor.';
  if (!fecha) return 'La fecha no es válida: escríbela como 30/10/2026.';
  if (hora === null) return 'La hora no es válida: escríbela como 17:30.';
  if (minutos === null) return 'La duración, en minutos: por ejemplo 30, 45 o 90.';
  const inicio = deYmdES(fecha, hora);
  return {
    id: esta.id,
    actualizado_en: esta.actualizado_en,
    profesor_id: escrito.profesor,
    alumno_id: escrito.alumno,
    vehiculo_id: escrito.coche,
    inicio,
    fin: inicio + minutos * MINUTO,
    nota: escrito.nota,
  };
}

/** Whether a class takes hours of its teacher that it hasn't had so far. */
export const ocupaHoras = (
  { alumno_id, profesor_id, inicio, fin }: ClaseAGuardar,
  antes: Franja | undefined,
): boolean =>
  !!alumno_id &&
  !(antes?.alumno_id && antes.profesor_id === profesor_id && antes.inicio === inicio && antes.fin === fin);
