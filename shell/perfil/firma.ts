import { guardarMisDatosFicha } from '@/core/perfil';
import { falloDe } from '@/core/peticiones';
import { supabase } from '@/core/supabase';

/**
 * Stores the own signature. A head's also stands as the director's in every school that the server has him at the head of
 * by now; the first that fails ends it, and another try repeats all of it. Answers what went wrong, or null.
 */
export async function guardarFirma(firma: string): Promise<string | null> {
  const fallo = await guardarMisDatosFicha({ firma });
  if (fallo) return fallo;
  const { data: dirige, ...respuesta } = await supabase.rpc('que_dirijo');
  for (const p_ae of dirige ?? []) {
    const deEscuela = falloDe(await supabase.rpc('guardar_firma_director', { p_ae, p_nombre: '', p_firma: firma }));
    if (deEscuela) return deEscuela;
  }
  return falloDe(respuesta);
}
