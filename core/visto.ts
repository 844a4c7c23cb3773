// A form stays open while others change what it shows. So it writes only what this person changed; and what somebody
// decides there, an end or a deletion, names what was seen.

/** What a person reads whose decision was made on something else than there is by now. The screen then reads it again. */
export const HA_CAMBIADO = 'Ha cambiado mientras la tenías abierta.';

/** The fields of `escrito` that are not as they were `visto`. */
export const loCambiado = <T extends object>(visto: T, escrito: Partial<T>): Partial<T> =>
  Object.fromEntries(
    Object.entries(escrito).filter(([campo, valor]) => valor !== visto[campo as keyof T]),
  ) as Partial<T>;
