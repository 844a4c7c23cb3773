// Exam calls. They live on the server only; who changes them has network.
import { type Tablas } from '@/core/esquema';
import { ymdES } from '@/core/fechas';
import { falloDe, SIN_COBERTURA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { type Examen, porFecha, type ResultadoExamen, type UltimoExamen } from './convocatorias';

/**
 * The next call, or without one the last, as the student reads it. Undefined: there is none. Null: the read failed.
 */
export async function cargarUltimoExamen(
  alumnoId: string,
  ahora = Date.now(),
): Promise<{ examen: UltimoExamen | undefined } | null> {
  const { data } = await supabase
    .from('examenes')
    .select('fecha,resultado')
    .eq('alumno_id', alumnoId)
    .order('fecha', { ascending: false })
    .order('id');
  const hoy = ymdES(ahora);
  const proximos = data?.filter(({ fecha, resultado }) => resultado === 'pendiente' && fecha >= hoy).sort(porFecha);
  return data && { examen: proximos?.[0] ?? data[0] };
}

/** With the school that set it: only its heads change it. */
export type ExamenPuesto = Examen & Readonly<Pick<Tablas['examenes'], 'autoescuela_id'>>;

/** The earliest first; null when they can't be read. */
export async function examenesDe(alumnoId: string): Promise<readonly ExamenPuesto[] | null> {
  const { data } = await supabase
    .from('examenes')
    .select('id,autoescuela_id,fecha,hora,hora_fin,resultado,expediente,profesor_id,observaciones,prueba')
    .eq('alumno_id', alumnoId)
    .order('fecha');
  return data;
}

/**
 * `nueva`: the server may have the call all the same, when the answer to an earlier attempt got lost. This and the other
 * changes answer what went wrong, or null.
 */
export async function guardarExamen(
  escuela: string,
  alumnoId: string,
  examen: Examen,
  nueva = false,
): Promise<string | null> {
  const fila = {
    ...examen,
    autoescuela_id: escuela,
    alumno_id: alumnoId,
    hora_fin: examen.hora && examen.hora_fin,
    observaciones: examen.observaciones?.trim() || null,
  };
  if (nueva) return falloDe(await supabase.from('examenes').upsert(fila), SIN_COBERTURA);
  const respuesta = await supabase.from('examenes').update(fila).eq('id', examen.id).select('id');
  return falloDe(respuesta, SIN_COBERTURA) ?? (respuesta.data?.length ? null : 'Esta convocatoria ya no existe.');
}

export async function ponerResultadoExamen(
  id: string,
  resultado: ResultadoExamen,
  observaciones: string,
): Promise<string | null> {
  return falloDe(
    await supabase.rpc('poner_resultado_examen', {
      p_examen: id,
      p_resultado: resultado,
      p_observaciones: observaciones.trim() || null,
    }),
    SIN_COBERTURA,
  );
}

/** One that is gone already is no failure. */
export const borrarExamen = async (id: string): Promise<string | null> =>
  falloDe(await supabase.from('examenes').delete().eq('id', id), SIN_COBERTURA);
