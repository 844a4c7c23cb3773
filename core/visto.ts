// A form stays open while others change what it shows. So it writes only what this person changed; and what somebody
// decides there, an end or a deletion, names what was seen.
import { falloDe, type Respuesta, SIN_COBERTURA } from './peticiones';

/** What a person reads whose decision was made on something else than there is by now. The screen then reads it again. */
export const HA_CAMBIADO = 'Ha cambiado mientras la tenías abierta.';

/** The fields of `escrito` that are not as they were `visto`. */
export const loCambiado = <T extends object>(visto: T, escrito: Partial<T>): Partial<T> =>
  Object.fromEntries(
    Object.entries(escrito).filter(([campo, valor]) => valor !== visto[campo as keyof T]),
  ) as Partial<T>;

/** The same, when the student is at another school by now, or was deleted. */
export const SIN_ALUMNO = 'Este alumno ya no está en la autoescuela.';

/**
 * What to say of a change that found no row as it was seen. `fila` reads how it stands now, `ido` is said when there is
 * none. With `querido` on it the change is done: only the answer to an earlier try got lost.
 */
export async function trasNoHallar<T extends object>(
  fila: PromiseLike<Respuesta<T>>,
  ido: string | null,
  querido?: Partial<T>,
): Promise<string | null> {
  const respuesta = await fila;
  const [actual] = respuesta.data ?? [];
  if (!actual) return falloDe(respuesta, SIN_COBERTURA) ?? ido;
  return querido && !Object.keys(loCambiado(actual, querido)).length ? null : HA_CAMBIADO;
}
