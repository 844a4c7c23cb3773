// The class's row of the official record while it is being filled in.
import { maniobrasHechas } from '@/catalogue/vueltas';
import { type FichaClase, type SesionLocal } from '@/core/registros';
import { ejercicioOtro, firmada, PREFIJO_OTRO } from '@/records/ficha';
import { contar } from '@/ui/texto/frases';

export type Borrador = Readonly<{
  /** Digits, as typed. */
  kmInicial: string;
  kmFinal: string;
  ejercicios: readonly string[];
  /** Classes that this one counts for; null until somebody touches the counter. */
  clases: number | null;
}>;

/** On the closed track the exercises are the manoeuvres noted there, if there are any. */
export const maniobrasApuntadas = (
  { prueba, eventos, pista }: SesionLocal,
  permiso: string | null | undefined,
): readonly string[] => (prueba === 'destreza' ? maniobrasHechas(permiso, eventos, pista) : []);

export function borradorDe(clase: SesionLocal, permiso: string | null | undefined): Borrador {
  const { kmInicial = '', kmFinal = '', ejercicios = [] } = clase.ficha ?? {};
  const maniobras = maniobrasApuntadas(clase, permiso);
  return {
    kmInicial: String(kmInicial),
    kmFinal: String(kmFinal),
    ejercicios: maniobras.length ? maniobras : ejercicios,
    clases: null,
  };
}

const numero = (digitos: string) => (digitos ? Number(digitos) : undefined);

/** The row with what was filled in. The teacher's note for the student stands in it as the observations. */
export function fichaCon({ ficha, nota }: SesionLocal, { kmInicial, kmFinal, ejercicios }: Borrador): FichaClase {
  return {
    ...ficha,
    kmInicial: numero(kmInicial),
    kmFinal: numero(kmFinal),
    ejercicios,
    observaciones: (nota?.paraAlumno ?? ficha?.observaciones)?.trim() || undefined,
  };
}

const RELLENABLES = ['kmInicial', 'kmFinal', 'ejercicios', 'observaciones'];
const relleno = (ficha?: FichaClase) => JSON.stringify({ ejercicios: [], ...ficha }, RELLENABLES);

/** What stays of a sheet that is left before the teacher signs it. Null: it says nothing new, or is signed already. */
export function sinTerminar(clase: SesionLocal, borrador: Borrador): Partial<SesionLocal> | null {
  if (firmada(clase.ficha)) return null;
  const ficha = fichaCon(clase, borrador);
  const clasesConsumidas = borrador.clases ?? clase.clasesConsumidas;
  if (relleno(ficha) === relleno(clase.ficha) && clasesConsumidas === clase.clasesConsumidas) return null;
  return { ficha, clasesConsumidas };
}

/** Ticks or unticks an exercise. */
export const alternar = (ejercicios: readonly string[], k: string): readonly string[] =>
  ejercicios.includes(k) ? ejercicios.filter((otro) => otro !== k) : [...ejercicios, k];

/** There is one exercise in the teacher's own words at most. */
export const conOtro = (ejercicios: readonly string[], texto: string): readonly string[] => [
  ...ejercicios.filter((k) => !k.startsWith(PREFIJO_OTRO)),
  ...(texto.trim() ? [ejercicioOtro(texto)] : []),
];

/**
 * What the class takes of the student's tickets. Null: none were bought, or none are used. `otras`: below zero after a
 * correction, which the class makes up for first.
 */
export function fraseTickets(pagadas: number, otras: number, clases: number): string | null {
  const usadas = Math.max(0, otras + clases);
  const usa = usadas - Math.max(0, otras);
  if (pagadas <= 0 || usa <= 0) return null;
  const quedan = pagadas - usadas;
  const resto =
    quedan < 0
      ? `ya no te quedan (${-quedan} de más).`
      : `${quedan === 1 ? 'te quedará' : 'te quedarán'} ${quedan} de ${pagadas}.`;
  return `Usa ${contar(usa, 'ticket')}: ${resto}`;
}
