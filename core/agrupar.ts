/** Groups things by a key. The groups come in the order in which their keys first appear. */
export function agrupar<T, K>(cosas: readonly T[], clave: (cosa: T) => K): Map<K, T[]> {
  const grupos = new Map<K, T[]>();
  for (const cosa of cosas) {
    const k = clave(cosa);
    const grupo = grupos.get(k);
    if (grupo) grupo.push(cosa);
    else grupos.set(k, [cosa]);
  }
  return grupos;
}
