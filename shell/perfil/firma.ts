import { guardarMisDatosFicha, type PerfilUsuario } from '@/core/perfil';
import { falloDe } from '@/core/peticiones';
import { supabase } from '@/core/supabase';

/**
 * Stores the own signature. A head's also stands as the director's in every school; the first that fails ends it, and
 * another try repeats all of it. Answers what went wrong, or null.
 */
export async function guardarFirma({ dirige }: PerfilUsuario, firma: string): Promise<string | null> {
  const fallo = await guardarMisDatosFicha({ firma });
  if (fallo) return fallo;
  for (const p_ae of dirige) {
    const deEscuela = falloDe(await supabase.rpc('guardar_firma_director', { p_ae, p_nombre: '', p_firma: firma }));
    if (deEscuela) return deEscuela;
  }
  return null;
}
