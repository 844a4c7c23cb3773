// What the tools that fill an agenda work out: free hours, classes in a row, a week's slots.
import { type Franja } from '@/core/agenda';
import { deYmdES, sumarDias, ymdES } from '@/core/fechas';
import { porInicio } from './jornada';
import { dividir, generarDesdePatron, MINUTO, type PatronSemana, sinSolapes, type Tramo } from './tramos';

/** An hour at which a class could begin inside a free slot. */
export type HoraLibre = Tramo & Readonly<{ franja: Franja }>;

const MINIMO = 5;

/** `margen`: minutes between two classes. */
export function horasLibres(franjas: readonly Franja[], minutos: number, margen: number, ahora: number): HoraLibre[] {
  if (!(minutos >= MINIMO)) return [];
  const largo = minutos * MINUTO;
  const paso = largo + Math.max(0, margen) * MINUTO;
  const horas: HoraLibre[] = [];
  for (const franja of franjas) {
    if (franja.alumno_id || franja.estado) continue;
    for (let inicio = franja.inicio; inicio + largo <= franja.fin; inicio += paso)
      if (inicio >= ahora) horas.push({ franja, inicio, fin: inicio + largo });
  }
  return horas.sort(porInicio);
}

/**
 * Classes back to back on a day (2025-03-05) between two minutes of its clock, or one long slot without `minutos`.
 * `sobra`: minutes left at the end.
 */
export function clasesSeguidas(
  dia: string,
  desde: number,
  hasta: number,
  minutos: number | null,
): { tramos: Tramo[]; sobra: number } {
  if (!(hasta > desde)) return { tramos: [], sobra: 0 };
  const largo = minutos || hasta - desde;
  const tramos: Tramo[] = [];
  let m = desde;
  for (; m + largo <= hasta; m += largo) tramos.push({ inicio: deYmdES(dia, m), fin: deYmdES(dia, m + largo) });
  return { tramos, sobra: hasta - m };
}

type Horario = Readonly<{
  lunes: number;
  semanas: number;
  patron: PatronSemana;
  /** Of each class; null leaves the hours whole. */
  minutos: number | null;
  existentes: readonly Tramo[];
  ahora: number;
}>;

/** The slots that a usual week would add to an agenda: nothing that has begun, nothing where there is something. */
export function horarioSemana({ lunes, semanas, patron, minutos, existentes, ahora }: Horario): Tramo[] {
  const nuevos = generarDesdePatron({
    desde: ymdES(lunes),
    hasta: ymdES(sumarDias(lunes, semanas * 7 - 1)),
    patron: patron.map((dia) => dia?.map((bloque) => ({ ...bloque, clase: minutos }))),
  });
  return sinSolapes(
    nuevos.filter(({ inicio }) => inicio >= ahora),
    existentes,
  );
}

/** Days count from Monday, which is 0. */
export const copiarDia = (patron: PatronSemana, desde: number, hacia: readonly number[]): PatronSemana =>
  Array.from({ length: 7 }, (_, dia) => patron[hacia.includes(dia) ? desde : dia] ?? []);

/**
 * The class that each free slot offers, unless it is over: its first one beside the teacher's exams, or of a slot that has
 * begun the first that has not.
 */
export const primerasClases = (
  franjas: readonly Franja[],
  minutos: number,
  examenes: readonly Tramo[],
  ahora: number,
): HoraLibre[] =>
  franjas
    .filter(({ alumno_id }) => !alumno_id)
    .flatMap((franja) => {
      const { inicio, fin } = franja;
      const todas = dividir(franja, minutos);
      const clases = sinSolapes(todas.length ? todas : [{ inicio, fin }], examenes).filter((una) => una.fin > ahora);
      const clase = clases.find((una) => una.inicio >= ahora) ?? clases[0];
      return clase ? { franja, ...clase } : [];
    });
