// Where the tracks of classes come from once they have left the phone.
import { leerTraza } from '@/core/formas';
import { enTrozos } from '@/core/peticiones';
import { type PuntoGps, type SesionLocal } from '@/core/registros';
import { repo } from '@/core/repo';
import { supabase } from '@/core/supabase';
import { simplificarTraza } from '@/core/traza';

export type Traza = readonly PuntoGps[];

/**
 * Simplified tracks, by class. Full ones are too long to keep. `parte`: what this phone recorded and has sent; another
 * one may have gone on with the class, so the server is asked first.
 */
let memoria = new Map<string, { traza: Traza; parte?: true }>();

/** A new map: what is still on its way at the sign-out ends in the old one. */
export function olvidarTrazasEnMemoria(): void {
  memoria = new Map();
}

function enElMovil(id: string): Traza | undefined {
  const sesion = repo.obtenerSesion(id);
  if (sesion?.puntosSimple?.length) return sesion.puntosSimple;
  return sesion?.puntos.length ? simplificarTraza(sesion.puntos) : undefined;
}

/** Null: not on this phone, and the server did not answer. Empty: the class has no track. */
export async function trazaSimple(id: string): Promise<Traza | null> {
  const aqui = enElMovil(id);
  if (aqui && repo.obtenerSesion(id)?.fin) memoria.set(id, { traza: aqui, parte: true }); // the upload takes it away
  if (aqui) return aqui;
  const guardada = memoria.get(id);
  if (guardada && !guardada.parte) return guardada.traza;
  const mia = memoria;
  const { data } = await supabase.from('sesiones').select('puntos_simple').eq('id', id).maybeSingle();
  if (!data) return guardada?.traza ?? null;
  const traza = leerTraza(data.puntos_simple);
  if (traza.length) mia.set(id, { traza });
  return traza;
}

/** As `trazaSimple`, with every point. */
export async function trazaCompleta(id: string): Promise<Traza | null> {
  const sesion = repo.obtenerSesion(id);
  if (sesion?.puntos.length) return sesion.puntos;
  const { data } = await supabase.from('sesiones').select('puntos').eq('id', id).maybeSingle();
  return data && leerTraza(data.puntos);
}

/** The simplified tracks of a student's classes. Those without one, or out of reach, are not among them. */
export async function trazasSimplesDe(
  alumnoId: string,
  sesiones: readonly Pick<SesionLocal, 'id' | 'metros'>[] = repo.listarSesionesDe(alumnoId),
): Promise<Map<string, Traza>> {
  const trazas = new Map<string, Traza>();
  const faltan: string[] = [];
  for (const { id, metros } of sesiones) {
    const aqui = enElMovil(id);
    const guardada = aqui ? { traza: aqui } : memoria.get(id);
    if (guardada) trazas.set(id, guardada.traza);
    if (guardada ? guardada.parte : metros > 0) faltan.push(id);
  }
  const mia = memoria;
  const respuestas = await Promise.all(
    enTrozos(faltan).map((ids) => supabase.from('sesiones').select('id,puntos_simple').in('id', ids)),
  );
  for (const { id, puntos_simple } of respuestas.flatMap(({ data }) => data ?? [])) {
    const traza = leerTraza(puntos_simple);
    if (!traza.length) continue;
    mia.set(id, { traza });
    trazas.set(id, traza);
  }
  return trazas;
}
