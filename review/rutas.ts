// Routes of the school: tracks of classes that somebody kept, to be driven again with any student.
import { esDemo } from '@/core/demo';
import { miPerfil } from '@/core/perfil';
import { type RutaGuardada, type SesionLocal } from '@/core/registros';
import { supabase } from '@/core/supabase';
import { trazaSimple } from '@/practice/trazas';

const SIN_CONEXION = 'Sin conexión: inténtalo cuando vuelva la cobertura.';

/** The newest first, without their points; null when they can't be read. */
export async function listarRutas(): Promise<readonly RutaGuardada[] | null> {
  const escuela = (await miPerfil())?.autoescuela_id;
  const consulta = supabase
    .from('rutas')
    .select('id,nombre,metros,creado_en,profesor_id,autor:perfiles(nombre)')
    .order('creado_en', { ascending: false });
  const { data } = await (escuela ? consulta.eq('autoescuela_id', escuela) : consulta).overrideTypes<
    (RutaGuardada & { autor: { nombre: string } | null })[],
    { merge: false }
  >();
  return data && data.map(({ autor, ...ruta }) => ({ ...ruta, profesor: autor?.nombre }));
}

/** Keeps the track of a class. Answers what went wrong, or null. */
export async function guardarRuta(nombre: string, sesion: SesionLocal): Promise<string | null> {
  if (esDemo(sesion.id)) return null;
  const yo = await miPerfil();
  if (!yo?.autoescuela_id) return 'Sin autoescuela';
  const puntos = await trazaSimple(sesion.id);
  if (!puntos) return SIN_CONEXION;
  if (puntos.length < 2) return 'Esta práctica no tiene ruta grabada';
  const { error, status } = await supabase.from('rutas').insert({
    autoescuela_id: yo.autoescuela_id,
    profesor_id: yo.id,
    nombre: nombre.trim(),
    puntos,
    metros: sesion.metros,
    origen_sesion_id: sesion.id,
  });
  if (!error) return null;
  return status ? error.message : SIN_CONEXION;
}
