import { supabase } from '@/core/supabase';
import { enOrden } from '@/core/texto';

export type Profesor = Readonly<{ id: string; nombre: string }>;

/** Who teaches in a school now, from A to Z; null when they can't be read. */
export async function profesoresPara(escuela: string): Promise<readonly Profesor[] | null> {
  const { data } = await supabase.rpc('profesores_de', { p_ae: escuela });
  const personas: readonly (Profesor & { estado: string; rol: string })[] | null = data;
  if (!personas) return null;
  const suyos = personas
    .filter(({ estado, rol }) => estado !== 'baja' && rol !== 'superadmin' && rol !== 'gestion')
    .map(({ id, nombre }) => ({ id, nombre }));
  return enOrden(suyos, ({ nombre }) => nombre);
}
