// The end of a student's training. It is noted on the server, and comes back to this phone with the next download.
import { type Tablas } from '@/core/esquema';
import { falloDe, SIN_COBERTURA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { bajarCambios } from '@/core/sync/sync';
import { ymd } from '@/ui/texto/formato';

type ResultadoFinal = 'apto' | 'abandono';

const SIN_VUELTA = 'Se le dio de baja y sus datos ya no están. Si vuelve, añádelo como alumno nuevo.';

/** Both answer what went wrong, or null. Who gave up stays among the active, with an end. */
export const finalizarFormacion = (alumnoId: string, resultado: ResultadoFinal): Promise<string | null> =>
  cambiar(alumnoId, {
    fecha_fin: ymd(Date.now()),
    resultado_final: resultado,
    estado: resultado === 'apto' ? 'aprobado' : 'activo',
  });

export const reabrirFormacion = (alumnoId: string): Promise<string | null> =>
  cambiar(alumnoId, { fecha_fin: null, resultado_final: null, estado: 'activo' });

async function cambiar(
  alumnoId: string,
  cambios: Pick<Tablas['alumnos'], 'estado'> & Partial<Tablas['alumnos']>,
): Promise<string | null> {
  const respuesta = await supabase.from('alumnos').update(cambios).eq('id', alumnoId).select('estado');
  const fallo = falloDe(respuesta, SIN_COBERTURA);
  if (fallo !== null) return fallo;
  const [alumno] = respuesta.data ?? [];
  if (!alumno) return 'Este alumno ya no está en la autoescuela.';
  void bajarCambios();
  // The server takes nobody back who was dropped for good.
  return alumno.estado === cambios.estado ? null : SIN_VUELTA;
}
