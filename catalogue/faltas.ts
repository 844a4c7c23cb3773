// What the app asks of the fault catalogue.
import { type Falta, type Gravedad } from '@/core/registros';
import { BLOQUES_CALLE } from './bloques';
import { ANTIGUOS, CAMBIOS, CATALOGO_FALTAS, RAPIDAS } from './calle';
import { type GrupoVehiculo } from './permisos';
import { CATALOGO_PISTA, faltasPistaDe } from './pista';
import { type BloqueFaltas, type TipoFalta } from './tipos';

/** Whatever a stored class may call a fault: its code or, in the oldest ones, its name. */
const CONOCIDAS = new Map<string, TipoFalta>();
for (const falta of CATALOGO_PISTA) CONOCIDAS.set(falta.codigo, falta);
for (const falta of CATALOGO_FALTAS) CONOCIDAS.set(falta.nombre, falta).set(falta.codigo, falta);

const para = (falta: TipoFalta, grupo: GrupoVehiculo): TipoFalta => {
  const cambios = CAMBIOS[falta.codigo]?.[grupo];
  return cambios ? { ...falta, ...cambios } : falta;
};

/** A fault keeps its meaning whatever the vehicle: one of motorbikes is found for a car too. */
export function faltaDe(codigo: string | null | undefined, grupo?: GrupoVehiculo): TipoFalta | null {
  const falta = codigo ? CONOCIDAS.get(ANTIGUOS.get(codigo) ?? codigo) : undefined;
  if (!falta) return null;
  return grupo ? para(falta, grupo) : falta;
}

const deCalle = (grupo: GrupoVehiculo): readonly TipoFalta[] =>
  CATALOGO_FALTAS.filter(({ permisos }) => !permisos || permisos.includes(grupo)).map((falta) => para(falta, grupo));

const DE_GRUPO: Readonly<Record<GrupoVehiculo, readonly TipoFalta[]>> = {
  turismo: deCalle('turismo'),
  moto: deCalle('moto'),
  camion: deCalle('camion'),
};

/** Given in a closed-track class: the faults are then those of its licence's track test. */
type Pista = { permiso?: string | null };

export const faltasDe = (grupo: GrupoVehiculo = 'turismo', pista?: Pista): readonly TipoFalta[] =>
  pista ? faltasPistaDe(pista.permiso) : DE_GRUPO[grupo];

/** The chapters of that list, in its order. */
export const gruposFaltasDe = (grupo?: GrupoVehiculo, pista?: Pista): string[] => [
  ...new Set(faltasDe(grupo, pista).map((falta) => falta.grupo)),
];

/** Those of the whole catalogue of the road. */
export const GRUPOS_FALTAS: readonly string[] = [...new Set(CATALOGO_FALTAS.map(({ grupo }) => grupo))];

const MAXIMO_RAPIDAS = 8;

/** The codes worth a button of their own, by gravity. */
export function rapidasDe(grupo?: GrupoVehiculo, pista?: Pista): Record<Gravedad, string[]> {
  const faltas = faltasDe(grupo, pista);
  const codigos = faltas.map(({ codigo }) => codigo);
  const rapidas = (g: Gravedad) =>
    pista
      ? faltas.flatMap(({ codigo, tipica }) => (tipica.includes(g) ? [codigo] : [])).slice(0, MAXIMO_RAPIDAS)
      : RAPIDAS[g].filter((codigo) => codigos.includes(codigo));
  return { L: rapidas('L'), D: rapidas('D'), E: rapidas('E') };
}

export function bloquesCallePara(
  grupo: GrupoVehiculo = 'turismo',
): { bloque: BloqueFaltas; tipos: readonly TipoFalta[] }[] {
  const faltas = new Map(faltasDe(grupo).map((falta) => [falta.codigo, falta]));
  return BLOQUES_CALLE.map((bloque) => ({
    bloque,
    tipos: bloque.codigos.flatMap((codigo) => faltas.get(codigo) ?? []),
  })).filter(({ tipos }) => tipos.length > 0);
}

const PREFIJO_BLOQUE = 'bloque:';

/** What a fault is recorded as while only its block is known. */
export const tipoDeBloque = (k: string): string => PREFIJO_BLOQUE + k;

export const bloqueDeTipo = (tipo: string | null | undefined): BloqueFaltas | null =>
  BLOQUES_CALLE.find(({ k }) => tipoDeBloque(k) === tipo) ?? null;

export const llanoCalle = (codigo: string, grupo?: GrupoVehiculo): string => faltaDe(codigo, grupo)?.llano ?? codigo;

/** As the authority calls it. */
export const nombreDeFalta = (codigo: string): string => faltaDe(codigo)?.nombre ?? codigo;

/** A recorded fault, as far as its name goes. The student's copy may lack the note. */
type Apuntada = { tipo?: string | null; nota?: string | null };

export const nombreFaltaCalle = ({ tipo, nota }: Apuntada, grupo?: GrupoVehiculo): string =>
  faltaDe(tipo, grupo)?.llano ?? bloqueDeTipo(tipo)?.t ?? (nota?.trim() || 'Sin detallar');

/** Nobody has said yet which fault it was. */
export const sinDetallar = ({ tipo }: Apuntada): boolean => !tipo || tipo.startsWith(PREFIJO_BLOQUE);

/** It has a gravity, and either a fault of the catalogue or words of the teacher's. */
export const faltaCompleta = ({ tipo, gravedad, nota }: Pick<Falta, 'tipo' | 'gravedad' | 'nota'>): boolean =>
  !!gravedad && (tipo ? faltaDe(tipo) !== null : !!nota.trim());
