// Those who go, for those who stay.
import { supabase } from '@/core/supabase';

/**
 * Names by student, with those among `ids` who have gone to another school: their classes of before are still in the
 * agenda.
 */
export async function conLosDeAntes(
  nombres: Readonly<Record<string, string>>,
  ids: readonly (string | null)[],
): Promise<Readonly<Record<string, string>>> {
  const faltan = [...new Set(ids.flatMap((id) => (id && !nombres[id] ? id : [])))];
  if (!faltan.length) return nombres;
  const { data } = await supabase.rpc('nombres_alumnos', { p_ids: faltan });
  return { ...nombres, ...Object.fromEntries((data ?? []).map(({ id, nombre }) => [id, nombre])) };
}
