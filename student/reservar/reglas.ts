// A school's rules for booking, as its students read them. The server applies them.
import { inicioSemana } from '@/core/fechas';
import { type ProximaClase } from '@/core/miFicha';
import { contar } from '@/ui/texto/frases';

/** All whole numbers. */
export type ReglasReserva = {
  /** Notice that a booking needs; 0: up to the last moment. */
  antelacion_horas: number;
  /** How far ahead one can book, beyond today. */
  dias_vista: number;
  /** 0: any number. */
  por_semana: number;
  /** Booked classes that are still to come. */
  a_la_vez: number;
  /** Until how long before the start a booking can be cancelled; 0: until it begins. */
  anular_horas: number;
};

export const REGLAS_POR_DEFECTO: Readonly<ReglasReserva> = {
  antelacion_horas: 2,
  dias_vista: 14,
  por_semana: 0,
  a_la_vez: 3,
  anular_horas: 24,
};

/** The lowest and the highest that each can be. */
export const LIMITES: Readonly<Record<keyof ReglasReserva, readonly [number, number]>> = {
  antelacion_horas: [0, 168],
  dias_vista: [1, 90],
  por_semana: [0, 7],
  a_la_vez: [1, 10],
  anular_horas: [0, 168],
};

const HORA = 3_600_000;
const CAMPOS = Object.keys(LIMITES) as (keyof ReglasReserva)[];

/** What the office wrote, made good: what is no number counts as never set. */
export function reglasDe(ajustes: { reservas?: unknown } | null | undefined): ReglasReserva {
  const escritas = Object(ajustes?.reservas) as Partial<Record<keyof ReglasReserva, unknown>>;
  const reglas = { ...REGLAS_POR_DEFECTO };
  for (const campo of CAMPOS) {
    const n = Math.round(Number(escritas[campo] ?? NaN));
    const [minimo, maximo] = LIMITES[campo];
    if (Number.isFinite(n)) reglas[campo] = Math.min(maximo, Math.max(minimo, n));
  }
  return reglas;
}

export const anulable = (inicio: number, { anular_horas }: ReglasReserva, ahora: number): boolean =>
  inicio - ahora > anular_horas * HORA;

/** Told once a class is booked. */
export const textoReservada = (inicio: number, reglas: ReglasReserva, ahora: number): string =>
  `La tienes en «Clases»${anulable(inicio, reglas, ahora) ? ', donde también puedes anularla.' : '. Ya no se puede anular.'}`;

/**
 * Why nothing more can be booked on a day, in the server's words; null while something can, as far as the phone knows.
 * `proximas`: the student's classes to come.
 */
export function topeAlcanzado(
  proximas: readonly Pick<ProximaClase, 'inicio' | 'reservada'>[],
  { a_la_vez, por_semana }: ReglasReserva,
  dia: number,
  ahora: number,
): string | null {
  const reservadas = proximas.flatMap(({ inicio, reservada }) => (reservada ? Date.parse(inicio) : []));
  const pendientes = reservadas.filter((inicio) => inicio > ahora);
  if (pendientes.length >= a_la_vez)
    return `Ya tienes ${contar(a_la_vez, 'clase pendiente', 'clases pendientes')}: es el máximo a la vez.`;
  const deLaSemana = reservadas.filter((inicio) => inicioSemana(inicio) === inicioSemana(dia));
  return por_semana && deLaSemana.length >= por_semana
    ? `Ya has reservado ${contar(por_semana, 'clase')} esa semana: es el máximo.`
    : null;
}

const tiempo = (horas: number): string => (horas % 24 ? contar(horas, 'hora') : contar(horas / 24, 'día'));

export function textoReglas({ antelacion_horas, dias_vista, por_semana, a_la_vez, anular_horas }: ReglasReserva) {
  const antelacion = antelacion_horas
    ? `con al menos ${tiempo(antelacion_horas)} de antelación`
    : 'hasta el último momento';
  const pendientes = contar(a_la_vez, 'clase pendiente', 'clases pendientes');
  const semana = por_semana ? ` y ${por_semana} por semana como mucho` : '';
  const anular = anular_horas ? `${tiempo(anular_horas)} antes` : 'que empiece';
  return `Se reserva ${antelacion} y hasta ${contar(dias_vista, 'día')} vista, hasta ${pendientes} a la vez${semana}. Se anula hasta ${anular}.`;
}
