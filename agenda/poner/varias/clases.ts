// The classes that fill a day from one hour to another.
import { clasesSeguidas } from '@/agenda/modelo/huecos';
import { sinSolapes, type Tramo } from '@/agenda/modelo/tramos';
import { leerHora } from '@/core/escrito';
import { ymdES } from '@/core/fechas';

export type Escrito = Readonly<{
  de: string;
  a: string;
  /** Minutes of each class, or one of the two other choices. */
  largo: string;
  /** With "otra". */
  otra: string;
}>;

const MINIMO = 5;

type Reparto = {
  clases: Tramo[];
  /** Classes that would meet something else, or have begun. */
  fuera: number;
  /** Minutes left at the end. */
  sobra: number;
};

export function repartir(
  { de, a, largo, otra }: Escrito,
  dia: number,
  existentes: readonly Tramo[],
  ahora: number,
): Reparto {
  const [desde, hasta] = [leerHora(de), leerHora(a)];
  const minutos = largo === 'hueco' ? null : Math.round(Number(largo === 'otra' ? otra : largo)) || 0;
  if (desde === null || hasta === null || (minutos !== null && minutos < MINIMO))
    return { clases: [], fuera: 0, sobra: 0 };
  const { tramos, sobra } = clasesSeguidas(ymdES(dia), desde, hasta, minutos);
  const clases = sinSolapes(tramos, existentes).filter(({ inicio }) => inicio >= ahora);
  return { clases, fuera: tramos.length - clases.length, sobra };
}

/** Why there is nothing to put. */
export function porQueNada({ de, a }: Escrito, fuera: number): string {
  if (leerHora(de) === null || leerHora(a) === null) return 'Escribe de qué hora a qué hora, como 9:00 y 13:30.';
  return fuera ? 'A esas horas ya tienes algo (o ya han pasado).' : 'No cabe ninguna clase entre esas horas.';
}

/** What is left out of a day that has classes to put. */
export function avisoReparto({ fuera, sobra }: Pick<Reparto, 'fuera' | 'sobra'>): string {
  const partes = [
    fuera && `${fuera} no se ${fuera === 1 ? 'pone' : 'ponen'}: chocan con algo tuyo o ya han pasado.`,
    sobra && `Sobran ${sobra} min al final.`,
  ];
  return partes.filter(Boolean).join(' ');
}
