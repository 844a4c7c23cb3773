// Routes of the school: tracks of classes that somebody kept, to be driven again with any student.
import { esDemo } from '@/core/demo';
import { miPerfil } from '@/core/perfil';
import { falloDe, SIN_COBERTURA, todas } from '@/core/peticiones';
import { type RutaGuardada, type SesionLocal } from '@/core/registros';
import { supabase } from '@/core/supabase';
import { normalizar } from '@/ui/texto/nombres';
import { trazaSimple } from './trazas';

type Fila = RutaGuardada & { autor: { nombre: string } | null };

const DATOS = 'id,nombre,metros,creado_en,profesor_id,autor:perfiles(nombre)';

const rutaDe = ({ autor, ...ruta }: Fila): RutaGuardada => ({ ...ruta, profesor: autor?.nombre });

/** Who saved it; "" when nobody knows. */
export const autorRuta = ({ profesor }: RutaGuardada): string => profesor ?? '';

/** By the name of the route or of who saved it. */
export const coincideRuta = (ruta: RutaGuardada, texto: string): boolean =>
  normalizar(`${ruta.nombre} ${autorRuta(ruta)}`).includes(normalizar(texto));

/** The newest first, without their points; null when they can't be read. */
export async function listarRutas(): Promise<readonly RutaGuardada[] | null> {
  const escuela = (await miPerfil())?.autoescuela_id;
  const filas = await todas((desde, hasta) => {
    const consulta = supabase.from('rutas').select(DATOS);
    return (escuela ? consulta.eq('autoescuela_id', escuela) : consulta)
      .order('creado_en', { ascending: false })
      .order('id')
      .range(desde, hasta);
  });
  return filas && filas.map(rutaDe);
}

/** With its points; null when it can't be read or is gone. */
export async function obtenerRuta(id: string): Promise<RutaGuardada | null> {
  const { data } = await supabase
    .from('rutas')
    .select(`${DATOS},puntos` as const)
    .eq('id', id)
    .maybeSingle();
  return data && rutaDe(data);
}

/** Keeps the track of a class. Answers what went wrong, or null. */
export async function guardarRuta(nombre: string, sesion: SesionLocal): Promise<string | null> {
  if (esDemo(sesion.id)) return null;
  const yo = await miPerfil();
  if (!yo?.autoescuela_id) return 'Sin autoescuela';
  const puntos = await trazaSimple(sesion.id);
  if (!puntos) return SIN_COBERTURA;
  if (puntos.length < 2) return 'Esta práctica no tiene ruta grabada';
  const fila = {
    autoescuela_id: yo.autoescuela_id,
    profesor_id: yo.id,
    nombre: nombre.trim(),
    puntos,
    metros: sesion.metros,
    origen_sesion_id: sesion.id,
  };
  return falloDe(await supabase.from('rutas').insert(fila), SIN_COBERTURA);
}

/** Only its author can, as with deleting it. */
export async function renombrarRuta(id: string, nombre: string): Promise<boolean> {
  const { data } = await supabase.from('rutas').update({ nombre: nombre.trim() }).eq('id', id).select('id');
  return !!data?.length;
}

/** True also for a route that was gone already. */
export async function borrarRuta(id: string): Promise<boolean> {
  const borrada = await supabase.from('rutas').delete().eq('id', id).select('id');
  if (borrada.error || borrada.data.length) return !borrada.error;
  const { data, error } = await supabase.from('rutas').select('id').eq('id', id);
  return !error && !data.length;
}

/** Whether the track of a class has been kept, as far as is known. */
export async function sesionEnFavoritos(id: string): Promise<boolean> {
  const { data } = await supabase.from('rutas').select('id').eq('origen_sesion_id', id).limit(1);
  return !!data?.length;
}
