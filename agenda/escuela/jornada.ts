import { filasDia, resumenDia } from '@/agenda/modelo/jornada';
import { sumarDias } from '@/core/fechas';
import { type DiaEscuela, type OpcionesClase } from './datos';
import { type GrupoDia, gruposDelDia } from './grupos';

const NINGUNO: readonly GrupoDia[] = [];

/** A loaded day as the screen shows it. */
export function useJornada(datos: DiaEscuela | null, opciones: OpcionesClase | null, dia: number, ahora: number) {
  const filas = datos && filasDia(datos.franjas, datos.practicas, dia, sumarDias(dia, 1), ahora);
  const nombres = new Map(opciones?.alumnos.map(({ id, nombre }) => [id, nombre]));
  return {
    resumen: filas && resumenDia(filas),
    grupos: filas ? gruposDelDia(filas, datos.examenes ?? [], opciones?.profesores ?? []) : NINGUNO,
    nombreDe: (alumno: string): string => datos?.alumnos[alumno] ?? nombres.get(alumno) ?? 'Alumno',
  };
}
