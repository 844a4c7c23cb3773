import { type Tablas } from '@/core/esquema';
import { falloDe } from '@/core/peticiones';
import { supabase } from '@/core/supabase';

/**
 * A message to the platform's staff. Nothing but the message goes with it. `id`: the same until it has arrived; one that
 * is sent again takes the place of the first. Answers what went wrong, or null.
 */
export const enviarFeedback = async (p_id: string, p_concepto: Tablas['feedback']['concepto'], p_mensaje: string) =>
  falloDe(await supabase.rpc('enviar_feedback', { p_id, p_concepto, p_mensaje }));
