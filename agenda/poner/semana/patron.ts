// A teacher's usual week, as this phone keeps it.
import { useState } from 'react';
import { copiarDia } from '@/agenda/modelo/huecos';
import { type BloqueHorario, type PatronSemana } from '@/agenda/modelo/tramos';
import { horaATexto, leerHora } from '@/core/escrito';
import { escribirJSON, leerJSON } from '@/core/kv';

const claveDe = (profesor: string) => `ae_horario:${profesor}`;

export function usePatron(profesor: string): [PatronSemana, cambiar: (patron: PatronSemana) => void] {
  const leer = () => ({ profesor, patron: copiarDia(leerJSON<PatronSemana>(claveDe(profesor), []), 0, []) });
  const [leido, poner] = useState(leer);
  if (leido.profesor !== profesor) poner(leer());
  return [
    leido.patron,
    (patron) => {
      poner({ profesor, patron });
      escribirJSON(claveDe(profesor), patron);
    },
  ];
}

/** The week with other hours on one day, by start. */
export const conDia = (patron: PatronSemana, dia: number, bloques: readonly BloqueHorario[]): PatronSemana =>
  patron.map((suyos, i) =>
    i === dia ? [...bloques].sort((a, b) => (leerHora(a.desde) ?? 0) - (leerHora(b.desde) ?? 0)) : suyos,
  );

/** In minutes. */
export const horasSemanales = (patron: PatronSemana): number =>
  patron
    .flatMap((dia) => dia ?? [])
    .reduce((suma, { desde, hasta }) => suma + (leerHora(hasta) ?? 0) - (leerHora(desde) ?? 0), 0);

/** "9" and "14.30" as typed: 9:00 to 14:30. Null while they are no hours, or in the wrong order. */
export function leerBloque(de: string, a: string): BloqueHorario | 'al revés' | null {
  const [desde, hasta] = [leerHora(de), leerHora(a)];
  if (desde === null || hasta === null) return null;
  const texto = (minutos: number) => horaATexto(minutos).replace(/^0/, '');
  return hasta > desde ? { desde: texto(desde), hasta: texto(hasta) } : 'al revés';
}

export const textoBloque = ({ desde, hasta }: BloqueHorario): string => `${desde} a ${hasta}`;
