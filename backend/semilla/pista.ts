import { MINUTO } from './calendario';
import { type Evento } from './faltas';

/** A class on the closed track, as the teacher would tell it. Manoeuvres go by the letters of the official test. */
export interface ClaseDePista {
  intentos: Record<string, number>;
  /** Laps of the three timed motorcycle manoeuvres in a row ("CDF"), in milliseconds. */
  tiempos?: number[];
  /** What the student masters. */
  saleBien: string[];
  faltas: { tipo: string; gravedad: string; maniobra: string; intento: number }[];
}

/** The same as the app records it: counts and marks in `pista`, the faults among those of the class, without a place. */
export function enPista(clase: ClaseDePista, inicio: number, idFalta: (n: number) => string) {
  const { intentos, tiempos, saleBien, faltas } = clase;
  const eventos = faltas.map(({ tipo, gravedad }, n): Evento => ({
    id: idFalta(n),
    t: inicio + (12 + 9 * n) * MINUTO,
    lat: 0,
    lng: 0,
    tipo,
    gravedad,
    nota: '',
  }));
  const deManiobra = (maniobra: string, veces: number) => ({
    intentos: veces,
    faltas: eventos.filter((_, n) => faltas[n]?.maniobra === maniobra).map((evento) => evento.id),
    ...(saleBien.includes(maniobra) && { sale: true }),
  });
  const todos = Object.entries(tiempos ? { ...intentos, CDF: tiempos.length } : intentos);
  const marcas = faltas.map((falta, n) => ({ ...falta, id: idFalta(n) }));
  const pista = {
    maniobras: Object.fromEntries(todos.map(([maniobra, veces]) => [maniobra, deManiobra(maniobra, veces)])),
    tiempos,
    vueltaDe: Object.fromEntries(
      marcas.filter(({ maniobra }) => maniobra === 'CDF').map(({ id, intento }) => [id, intento - 1]),
    ),
    intentoDe: Object.fromEntries(marcas.map(({ id, intento }) => [id, intento])),
  };
  return { pista, eventos };
}
