// How the school counts its classes, as this phone last heard.
import { escribirJSON, leerJSON } from '@/core/kv';
import { supabase } from '@/core/supabase';
import { type AjustesClases, ajustesClasesDe } from './clases';

const CLAVE = 'ae_ajustes_clases';

export const ajustesClasesGuardados = (): AjustesClases =>
  ajustesClasesDe({ clases: leerJSON<AjustesClases | null>(CLAVE, null) });

/** Null when the server did not answer. */
export async function cargarAjustesClases(escuela: string): Promise<AjustesClases | null> {
  const { data } = await supabase
    .from('autoescuelas')
    .select('ajustes')
    .eq('id', escuela)
    .maybeSingle<{ ajustes: Parameters<typeof ajustesClasesDe>[0] }>();
  if (!data) return null;
  const ajustes = ajustesClasesDe(data.ajustes);
  escribirJSON(CLAVE, ajustes);
  return ajustes;
}
