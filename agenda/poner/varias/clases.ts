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

/** Why there is nothing to put. `ajena`: into a colleague's agenda. */
export function porQueNada({ de, a }: Escrito, fuera: number, ajena: boolean): string {
  if (leerHora(de) === null || leerHora(a) === null) return 'Escribe de qué hora a qué hora, como 9:00 y 13:30.';
  if (!fuera) return 'No cabe ninguna clase entre esas horas.';
  return `A esas horas ya ${ajena ? 'tiene' : 'tienes'} algo (o ya han pasado).`;
}

/** What is left out of a day that has classes to put. */
export function avisoReparto({ fuera, sobra }: Pick<Reparto, 'fuera' | 'sobra'>, ajena: boolean): string {
  const algo = `algo ${ajena ? 'suyo' : 'tuyo'}`;
  const partes = [
    fuera === 1
      ? `1 no se pone: choca con ${algo} o ya ha pasado.`
      : fuera && `${fuera} no se ponen: chocan con ${algo} o ya han pasado.`,
    sobra && `${sobra === 1 ? 'Sobra' : 'Sobran'} ${sobra} min al final.`,
  ];
  return partes.filter(Boolean).join(' ');
}
