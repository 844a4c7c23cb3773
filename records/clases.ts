// How many classes a practice counts for: students pay by the class.
import { type AjustesEscuela } from '@/core/ajustesEscuela';

/** A school's rule: every practice is one class, or it counts by its length. */
export type AjustesClases = Readonly<{ por: 'practica' | 'duracion'; minutos: number }>;

export const CLASES_POR_DEFECTO: AjustesClases = { por: 'practica', minutos: 45 };
/** In a shorter practice nothing was taught. */
const MINUTOS_MINIMOS_CLASE = 15;
/** Somebody forgot to end a longer one. */
const MAX_CLASES_PRACTICA = 9;
/** The most that a teacher can set by hand. */
export const MAX_CLASES_FIJADAS = 20;
/** What the teacher's counter begins with. */
export const CLASES_AL_CERRAR = 1;

export function ajustesClasesDe(ajustes: Pick<AjustesEscuela, 'clases'> | null | undefined): AjustesClases {
  const { por, minutos } = ajustes?.clases ?? {};
  if (por !== 'practica' && por !== 'duracion') return CLASES_POR_DEFECTO;
  return { por, minutos: minutos && minutos > 0 ? minutos : CLASES_POR_DEFECTO.minutos };
}

/** A practice as the server counts it. `clases_consumidas`: somebody decided it, and 0 is a decision. */
export type PracticaContada = Readonly<{ inicio: number; fin: number | null; clases_consumidas?: number | null }>;

/** By the school's rule alone. */
function clasesCalculadas({ inicio, fin }: PracticaContada, ajustes = CLASES_POR_DEFECTO): number {
  const minutos = ((fin ?? inicio) - inicio) / 60_000;
  if (minutos < MINUTOS_MINIMOS_CLASE) return 0;
  if (ajustes.por === 'practica') return 1;
  return Math.min(MAX_CLASES_PRACTICA, Math.max(1, Math.round(minutos / ajustes.minutos)));
}

export const clasesDe = (practica: PracticaContada, ajustes = CLASES_POR_DEFECTO): number =>
  practica.fin === null ? 0 : (practica.clases_consumidas ?? clasesCalculadas(practica, ajustes));

/** `antes`: classes from before the school used the app. A correction may make them negative. */
export const clasesDadas = (practicas: readonly PracticaContada[], ajustes = CLASES_POR_DEFECTO, antes = 0): number =>
  Math.max(
    0,
    practicas.reduce((suma, practica) => suma + clasesDe(practica, ajustes), antes),
  );

export const limitarClases = (n: number): number => Math.min(MAX_CLASES_FIJADAS, Math.max(0, Math.round(n)));

export const textoClases = (n: number): string => (n === 1 ? '1 clase' : `${n} clases`);
