// Counting passes, faults and laps on the closed track: each function answers with the state after one press.
import { SEGUIDAS } from '@/catalogue/maniobras';
import { quitarVuelta } from '@/catalogue/vueltas';
import { type Falta, type ManiobraHecha, type PistaClase } from '@/core/registros';
import { deshacerMarca, type MarcaPista, sinMarcasDe } from '@/practice/marcas';

/** The pass whose faults are being noted. They share their time and their attempt. */
export type PasadaEnCurso = Readonly<{
  t: number;
  ids: readonly string[];
  intento: number;
  /** Its attempt was counted when the lap was timed. */
  deVuelta: boolean;
}>;

export type EstadoPista = Readonly<{
  eventos: readonly Falta[];
  pista: PistaClase;
  /** What can be undone, the newest last. */
  marcas: readonly MarcaPista[];
  pasada: PasadaEnCurso | null;
}>;

export const intentosDe = (pista: PistaClase, k: string): number => pista.maniobras?.[k]?.intentos ?? 0;

const conManiobra = (pista: PistaClase, k: string, cambios: ManiobraHecha): PistaClase => ({
  ...pista,
  maniobras: { ...pista.maniobras, [k]: { ...pista.maniobras?.[k], ...cambios } },
});

export const sumarIntentos = (pista: PistaClase, k: string, n: number): PistaClase =>
  conManiobra(pista, k, { intentos: Math.max(0, intentosDe(pista, k) + n) });

export function alternarSale(pista: PistaClase, k: string): PistaClase {
  const { sale, ...resto } = pista.maniobras?.[k] ?? {};
  return { ...pista, maniobras: { ...pista.maniobras, [k]: sale ? resto : { ...resto, sale: true } } };
}

/**
 * The clean passes among the attempts of `k`, whose faults are given. A lap under way has not counted its attempt yet, and
 * a fault whose lap is gone spoils none.
 */
export function pasadasLimpias(pista: PistaClase, k: string, faltas: readonly Falta[]): number {
  const { tiempos = [], vueltaDe, intentoDe } = pista;
  const cuenta = ({ id }: Falta) => (vueltaDe?.[id] ?? -1) < tiempos.length && (!intentoDe || id in intentoDe);
  return Math.max(0, intentosDe(pista, k) - new Set(faltas.filter(cuenta).map(({ t }) => t)).size);
}

export const apuntarBien = (estado: EstadoPista, k: string): EstadoPista => ({
  ...estado,
  pista: sumarIntentos(estado.pista, k, 1),
  marcas: [...estado.marcas, { k, faltas: [] }],
});

type Nueva = Pick<Falta, 'id' | 't' | 'tipo' | 'gravedad' | 'nota'>;
type Contexto = {
  /** Index of the lap it happened in, also of the one under way. */
  vuelta?: number;
  /** For a fault known only by its block. */
  bloque?: string;
};

export function apuntarFalta(estado: EstadoPista, k: string, nueva: Nueva, { vuelta, bloque }: Contexto): EstadoPista {
  const { eventos, pista, marcas, pasada } = estado;
  const { id } = nueva;
  const t = pasada?.t ?? nueva.t;
  const deVuelta = vuelta !== undefined;
  const intento = deVuelta ? vuelta + 1 : (pasada?.intento ?? intentosDe(pista, k) + 1);
  const contada = pasada || deVuelta ? pista : sumarIntentos(pista, k, 1);
  const primera = pasada?.ids[0];
  return {
    eventos: [...eventos, { ...nueva, t, lat: 0, lng: 0, origen: 'directo' }],
    pista: {
      ...conManiobra(contada, k, { faltas: [...(pista.maniobras?.[k]?.faltas ?? []), id] }),
      intentoDe: { ...pista.intentoDe, [id]: intento },
      ...(deVuelta && { vueltaDe: { ...pista.vueltaDe, [id]: vuelta } }),
      ...(bloque && { bloqueDe: { ...pista.bloqueDe, [id]: bloque } }),
    },
    marcas: primera
      ? marcas.map((marca) => (marca.faltas.includes(primera) ? { ...marca, faltas: [...marca.faltas, id] } : marca))
      : [...marcas, { k, faltas: [id], ...(deVuelta && { vuelta: true }) }],
    pasada: { t, ids: [...(pasada?.ids ?? []), id], intento, deVuelta },
  };
}

/** To go on with a lap that has faults already. */
export function pasadaDeVuelta({ eventos, pista }: EstadoPista, vuelta: number): PasadaEnCurso | null {
  const suyas = eventos.filter(({ id }) => pista.vueltaDe?.[id] === vuelta);
  const [primera] = suyas;
  return primera ? { t: primera.t, ids: suyas.map(({ id }) => id), intento: vuelta + 1, deVuelta: true } : null;
}

/** Out of the class. The attempts stay: without it the pass was clean. */
export function quitarFalta(estado: EstadoPista, id: string): EstadoPista {
  const { eventos, pista, marcas } = estado;
  const sinElla = (faltas: readonly string[]) => faltas.filter((otra) => otra !== id);
  const maniobras = Object.entries(pista.maniobras ?? {}).map(
    ([k, hecha]) => [k, hecha.faltas ? { ...hecha, faltas: sinElla(hecha.faltas) } : hecha] as const,
  );
  return {
    ...estado,
    eventos: eventos.filter((falta) => falta.id !== id),
    pista: { ...sinMarcasDe(pista, [id]), ...(pista.maniobras && { maniobras: Object.fromEntries(maniobras) }) },
    marcas: marcas
      .map((marca) => ({ ...marca, faltas: sinElla(marca.faltas) }))
      .filter(({ faltas, vuelta }) => !vuelta || faltas.length > 0),
  };
}

/** The teacher takes back what he is just noting: with its last fault the pass was no pass. */
export function quitarDeLaPasada(estado: EstadoPista, k: string, id: string): EstadoPista {
  const { pasada } = estado;
  const quitada = quitarFalta(estado, id);
  const ids = pasada?.ids.filter((otra) => otra !== id) ?? [];
  if (!pasada || ids.length) return { ...quitada, pasada: pasada && { ...pasada, ids } };
  return {
    ...quitada,
    pista: pasada.deVuelta ? quitada.pista : sumarIntentos(quitada.pista, k, -1),
    marcas: estado.marcas.filter(({ faltas }) => !faltas.includes(id)),
    pasada: null,
  };
}

export const deshacer = (estado: EstadoPista, marca: MarcaPista): EstadoPista => ({
  ...estado,
  ...deshacerMarca(estado.eventos, estado.pista, marca),
  marcas: estado.marcas.filter((otra) => otra !== marca),
});

/** Forgets the lap of some faults, which then belong to no attempt. */
function soltar(pista: PistaClase, sobra: (vuelta: number) => boolean): PistaClase {
  const sueltas = Object.keys(pista.vueltaDe ?? {}).filter((id) => sobra(pista.vueltaDe?.[id] ?? 0));
  const { vueltaDe, intentoDe } = sinMarcasDe(pista, sueltas);
  return sueltas.length ? { ...pista, vueltaDe, intentoDe } : pista;
}

/** A lap that was never stopped has no time. Its faults must not pass to the lap that starts now. */
export const empezarVuelta = (pista: PistaClase): PistaClase =>
  soltar(pista, (vuelta) => vuelta >= (pista.tiempos ?? []).length);

export const apuntarTiempo = (pista: PistaClase, ms: number): PistaClase => ({
  ...sumarIntentos(pista, SEGUIDAS.k, 1),
  tiempos: [...(pista.tiempos ?? []), ms],
});

export const quitarTiempo = (pista: PistaClase, vuelta: number): PistaClase =>
  sumarIntentos(
    quitarVuelta(
      soltar(pista, (suya) => suya === vuelta),
      vuelta,
    ),
    SEGUIDAS.k,
    -1,
  );
