import { supabase } from '@/core/supabase';
import { enOrden } from '@/core/texto';

export type Profesor = Readonly<{ id: string; nombre: string }>;

/** Who teaches in a school now, from A to Z; null when they can't be read. */
export async function profesoresPara(escuela: string): Promise<readonly Profesor[] | null> {
  const { data } = await supabase.rpc('profesores_de', { p_ae: escuela });
  if (!data) return null;
  const suyos = data
    .filter(({ estado, rol }) => estado !== 'baja' && rol !== 'superadmin' && rol !== 'gestion')
    .map(({ id, nombre }) => ({ id, nombre }));
  return enOrden(suyos, ({ nombre }) => nombre);
}
