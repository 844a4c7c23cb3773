// A class as a head writes it down.
import { type FranjaAGuardar } from '@/agenda/datos/escritura';
import { MINUTO, minutosDe } from '@/agenda/modelo/tramos';
import { type Franja } from '@/core/agenda';
import { fechaATexto, leerFecha, leerHora } from '@/core/escrito';
import { deYmdES, horaES, ymdES } from '@/core/fechas';
import { type OpcionesClase } from './datos';

export type FormularioClase = Readonly<{
  profesor: string;
  /** Null: a free slot. */
  alumno: string | null;
  coche: string | null;
  fecha: string;
  hora: string;
  minutos: string;
  nota: string;
}>;

/** `dia`: the one that the screen shows. */
export const desdeFranja = (
  franja: Franja | undefined,
  dia: number,
  { profesores, defecto }: Pick<OpcionesClase, 'profesores' | 'defecto'>,
): FormularioClase => ({
  profesor: franja?.profesor_id ?? profesores[0]?.id ?? '',
  alumno: franja?.alumno_id ?? null,
  coche: franja?.vehiculo_id ?? null,
  fecha: fechaATexto(ymdES(franja?.inicio ?? dia)),
  hora: franja ? horaES(franja.inicio) : '',
  minutos: String(franja ? minutosDe(franja) : defecto),
  nota: franja?.nota ?? '',
});

const MAXIMO = 14 * 60;

function leerMinutos(escrito: string): number | null {
  const minutos = /^\d+$/.test(escrito.trim()) ? Number(escrito) : 0;
  return minutos >= 5 && minutos <= MAXIMO ? minutos : null;
}

/** The slot that it describes, or what is still wrong with it. `franja`: the one that it changes. */
export function leerClase(escrito: FormularioClase, franja?: Franja): FranjaAGuardar | string {
  const fecha = leerFecha(escrito.fecha);
  const hora = leerHora(escrito.hora);
  const minutos = leerMinutos(escrito.minutos);
  if (!escrito.profesor) return 'Elige el profesor.';
  if (!fecha) return 'La fecha no es válida: escríbela como 30/10/2026.';
  if (hora === null) return 'La hora no es válida: escríbela como 17:30.';
  if (minutos === null) return 'La duración, en minutos: por ejemplo 30, 45 o 90.';
  const inicio = deYmdES(fecha, hora);
  return {
    id: franja?.id,
    actualizado_en: franja?.actualizado_en,
    profesor_id: escrito.profesor,
    alumno_id: escrito.alumno,
    vehiculo_id: escrito.coche,
    inicio,
    fin: inicio + minutos * MINUTO,
    nota: escrito.nota,
  };
}
