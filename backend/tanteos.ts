import { createHash } from 'node:crypto';
import { type Consulta } from './base';
import { esClave } from './claves';

export const DEMASIADOS = 'Demasiados intentos. Espera unos minutos.';

/**
 * Tries a password; after ten wrong ones there is a pause of a minute, also for the right one. `quien` is who tries it
 * on whom. A try counts before it is judged, or a hundred at the same moment would all be free; the right one clears the
 * count. Whoever asks inside a transaction must let it through after a wrong one, or that is forgotten.
 */
export async function probarClave(
  sql: Consulta,
  quien: readonly string[],
  clave: string,
  guardada: string,
): Promise<'buena' | 'mala' | 'pausa'> {
  // People type passwords in the wrong field: no name is kept.
  const huella = createHash('sha256').update(JSON.stringify(quien)).digest('hex');
  await sql(`delete from privado.tanteos where en < now() - interval '1 minute'`);
  const [fila] = await sql(
    `insert into privado.tanteos as t (huella) values ($1)
     on conflict (huella) do update set veces = t.veces + 1, en = case when t.veces < 10 then now() else t.en end
     returning veces > 10 as pausa`,
    [huella],
  );
  if (fila?.pausa === 't') return 'pausa';
  if (!(await esClave(clave, guardada))) return 'mala';
  await sql('delete from privado.tanteos where huella = $1', [huella]);
  return 'buena';
}
