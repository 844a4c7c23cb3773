// Classes that students have contracted. Entries are only ever added: a mistake is corrected by a negative one.
import { CLASES_PAGADAS_DEMO, esDemo } from '@/core/demo';
import { type Tablas } from '@/core/esquema';
import { crearMemoria, PROPIO, useRecordado } from '@/core/memoria';
import { perfilCargado } from '@/core/perfil';
import { falloDe, todas } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { type Pagadas, sumarPagadas } from './contadas';

/** `importe`: in euros. `fecha`: 2025-03-05. */
export type ClasePagada = Readonly<
  Pick<Tablas['clases_pagadas'], 'id' | 'clases' | 'importe' | 'fecha' | 'nota' | 'creado_en'>
>;

const SIN_RED = 'Sin conexión: apúntalo cuando vuelva la cobertura.';

/** The totals of all students, by id. */
const totales = crearMemoria<Pagadas>({
  clave: () => 'ae_pagadas',
  pedir: async () => {
    const filas = await todas((desde, hasta) =>
      supabase.from('clases_pagadas').select('alumno_id,clases').order('id').range(desde, hasta),
    );
    return filas ? sumarPagadas(filas) : undefined;
  },
});

const NINGUNA: Pagadas = {};

/** The contracted classes of all students, by id. `actualizarPagadas` asks for them. */
export const usePagadas = (): Pagadas => useRecordado(totales, PROPIO) ?? NINGUNA;
export const actualizarPagadas = () => totales.recargar(PROPIO);

export const pagadasDe = (pagadas: Pagadas, alumnoId: string): number | undefined =>
  esDemo(alumnoId) ? CLASES_PAGADAS_DEMO : pagadas[alumnoId];

/** A student's entries, the newest first; null when they can't be read. */
export async function pagosDe(alumnoId: string): Promise<readonly ClasePagada[] | null> {
  const yo = perfilCargado()?.id;
  const { data } = await supabase
    .from('clases_pagadas')
    .select('id,clases,importe,fecha,nota,creado_en')
    .eq('alumno_id', alumnoId)
    .order('fecha', { ascending: false })
    .order('creado_en', { ascending: false });
  if (data && yo === perfilCargado()?.id) {
    totales.poner(PROPIO, { ...totales.leer(PROPIO), [alumnoId]: data.reduce((suma, { clases }) => suma + clases, 0) });
  }
  return data;
}

/** A change of the classes from before the app, or of their correction. */
export type CambioDadas = Readonly<{ diferencia: number; en: string; quien: string | null }>;

/** The last ten, the newest first; none when they can't be read. */
export async function cambiosDadas(alumnoId: string): Promise<readonly CambioDadas[]> {
  const { data } = await supabase
    .from('cambios_clases_dadas')
    .select('antes,despues,hecho_en,perfil:perfiles(nombre)')
    .eq('alumno_id', alumnoId)
    .order('hecho_en', { ascending: false })
    .limit(10);
  return (data ?? []).map(({ antes, despues, hecho_en, perfil }) => ({
    diferencia: despues - antes,
    en: hecho_en,
    quien: perfil?.nombre ?? null,
  }));
}

export type Pago = Readonly<{ clases: number; importe: number | null; fecha: string; nota: string }>;

/** Two entries that say the same have the same text. */
const textoDe = (alumnoId: string, { clases, importe, fecha, nota }: Omit<ClasePagada, 'id' | 'creado_en'>) =>
  JSON.stringify([alumnoId, clases, importe, fecha, nota]);

/** Entries whose answer got lost, with the id of the student's newest one before them. */
const sinRespuesta = new Map<string, number>();

/**
 * Answers what went wrong, or null. An entry can't be taken back, and whoever tries again may have been heard the first
 * time: so another one is made only if the first is not there.
 */
export async function apuntarPago(escuela: string, alumnoId: string, pago: Pago): Promise<string | null> {
  const fila = { ...pago, nota: pago.nota.trim() || null };
  const texto = textoDe(alumnoId, fila);
  const hechos = await pagosDe(alumnoId);
  if (!hechos) return SIN_RED;
  const ultimo = sinRespuesta.get(texto) ?? Math.max(0, ...hechos.map(({ id }) => id));
  if (!hechos.some((otro) => otro.id > ultimo && textoDe(alumnoId, otro) === texto)) {
    const respuesta = await supabase
      .from('clases_pagadas')
      .insert({ ...fila, autoescuela_id: escuela, alumno_id: alumnoId, creado_por: perfilCargado()?.id });
    const fallo = falloDe(respuesta, SIN_RED);
    if (fallo === SIN_RED) sinRespuesta.set(texto, ultimo);
    if (fallo !== null) return fallo;
  }
  sinRespuesta.delete(texto);
  return null;
}
