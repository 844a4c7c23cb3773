// Every change of an agenda. A change of a slot names the version that it was made on: the server refuses it when
// somebody else was faster. All of them answer what went wrong, or null.
import { type Tramo } from '@/agenda/modelo/tramos';
import { type Franja } from '@/core/agenda';
import { iso } from '@/core/fechas';
import { falloDe, SIN_COBERTURA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { uuid } from '@/core/uuid';
import { franjasPropias } from './franjas';

export const AGENDA_CAMBIADA =
  'La agenda ha cambiado mientras la tenías abierta. Se vuelve a cargar: repite el cambio.';

type Respuesta = Parameters<typeof falloDe>[0];

/** `cambiada`: what to say when the slot is no longer as it was read. */
export function mensaje(respuesta: Respuesta, cambiada = AGENDA_CAMBIADA): string | null {
  const fallo = falloDe(respuesta, SIN_COBERTURA);
  return fallo === 'agenda_cambiada' ? cambiada : fallo;
}

type Version = string | null | undefined;
type Hueco = Tramo & Readonly<{ id?: string; alumno?: string | null; version?: Version }>;

/** A new slot of one's own, free or with a student; with an id, new hours for that slot, which keeps its student. */
export const guardarHueco = async (
  escuela: string,
  { id, inicio, fin, alumno, version }: Hueco,
): Promise<string | null> =>
  mensaje(
    await supabase.rpc('profesor_guardar_hueco', {
      p_ae: escuela,
      p_id: id ?? null,
      p_inicio: iso(inicio),
      p_fin: iso(fin),
      p_alumno: alumno ?? null,
      p_version: version ?? null,
    }),
  );

/** A class in a free slot of one's own. What it does not need stays free. */
export const ponerAlumno = async (
  franja: string,
  version: Version,
  alumno: string,
  inicio: number,
  fin: number,
): Promise<string | null> =>
  mensaje(
    await supabase.rpc('profesor_poner_alumno', {
      p_franja: franja,
      p_alumno: alumno,
      p_inicio: iso(inicio),
      p_fin: iso(fin),
      p_version: version ?? null,
    }),
  );

export const borrarHueco = async (franja: string, version: Version): Promise<string | null> =>
  mensaje(await supabase.rpc('profesor_borrar_hueco', { p_franja: franja, p_version: version ?? null }));

/** The hour is free again, as if the class had never been there. */
export const quitarAlumnoDeClase = async (franja: string, version: Version): Promise<string | null> =>
  mensaje(await supabase.rpc('profesor_quitar_alumno', { p_franja: franja, p_version: version ?? null }));

/** Null takes the mark away. A mark names no version: it is true whatever else has changed. */
export const marcarClase = async (franja: string, estado: Franja['estado']): Promise<string | null> =>
  mensaje(await supabase.rpc('marcar_clase', { p_franja: franja, p_estado: estado ?? null, p_nota: null }));

/** Without an id it is a new one. */
export type FranjaAGuardar = Omit<Franja, 'id' | 'profesor_id'> & Readonly<{ id?: string; profesor_id: string }>;

/** A head's slots, of any teacher of the school: all of them are saved, or none. */
export const guardarFilas = async (
  escuela: string,
  franjas: readonly FranjaAGuardar[],
  cambiada?: string,
): Promise<string | null> =>
  mensaje(
    await supabase.rpc('guardar_franjas', {
      p_ae: escuela,
      p_filas: franjas.map(({ id, profesor_id, inicio, fin, alumno_id, vehiculo_id, nota, actualizado_en }) => ({
        id: id ?? uuid(),
        profesor_id,
        inicio: iso(inicio),
        fin: iso(fin),
        alumno_id: alumno_id || null,
        vehiculo_id: vehiculo_id || null,
        nota: nota?.trim() || null,
        actualizado_en: (id && actualizado_en) || null,
      })),
    }),
    cambiada,
  );

/** Whose agenda is written into. `dirige`: by a head of the school. */
export type EscritorDeAgenda = Readonly<{ aid: string; profesor: string; dirige: boolean }>;

export type ResultadoLote<T> = { hechas: number; fallos: { fila: T; error: string }[] };

type FranjaNueva = Tramo & Readonly<{ alumno?: string | null }>;

/** After a failure: it is in the agenda all the same, only the answer got lost, to this try or to an earlier one. */
export async function yaEsta(profesor: string, { inicio, fin, alumno = null }: FranjaNueva): Promise<boolean> {
  const franjas = await franjasPropias(profesor, inicio, inicio + 1);
  return !!franjas?.some((franja) => franja.fin === fin && franja.alumno_id === alumno);
}

/** One after the other: a row that fails does not stop the rest. */
async function porFilas<T extends FranjaNueva>(
  profesor: string,
  filas: readonly T[],
  guardar: (fila: T) => Promise<string | null>,
): Promise<ResultadoLote<T>> {
  const fallos: ResultadoLote<T>['fallos'] = [];
  for (const fila of filas) {
    const error = await guardar(fila);
    if (error !== null && !(await yaEsta(profesor, fila))) fallos.push({ fila, error });
  }
  return { hechas: filas.length - fallos.length, fallos };
}

export const ponerVarias = <T extends FranjaNueva>(
  { aid, profesor, dirige }: EscritorDeAgenda,
  filas: readonly T[],
): Promise<ResultadoLote<T>> =>
  porFilas(profesor, filas, ({ inicio, fin, alumno = null }) =>
    dirige
      ? guardarFilas(aid, [{ profesor_id: profesor, inicio, fin, alumno_id: alumno }])
      : guardarHueco(aid, { inicio, fin, alumno }),
  );

/** A class inside a free slot. */
export type ClaseEnHueco = Tramo & Readonly<{ franja: Franja; alumno: string }>;

export const ponerAlumnos = <T extends ClaseEnHueco>(
  { aid, profesor, dirige }: EscritorDeAgenda,
  filas: readonly T[],
): Promise<ResultadoLote<T>> =>
  porFilas(profesor, filas, ({ franja, alumno, inicio, fin }) => {
    if (!dirige) return ponerAlumno(franja.id, franja.actualizado_en, alumno, inicio, fin);
    const suya = { ...franja, profesor_id: profesor };
    const alrededor = [
      { ...suya, id: undefined, fin: inicio },
      { ...suya, id: undefined, inicio: fin },
    ].filter((libre) => libre.inicio < libre.fin);
    return guardarFilas(aid, [{ ...suya, alumno_id: alumno, inicio, fin }, ...alrededor]);
  });
