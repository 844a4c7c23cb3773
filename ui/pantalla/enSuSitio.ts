import { useState } from 'react';
import { useIsFocused } from 'expo-router';

/**
 * Keeps a list still while somebody looks at it: all keep their places, and new ones are added at the end. If cards
 * moved, a tap could open the wrong one. The list takes the order of `todos` again whenever `clave` changes, as after
 * another search, and when the person goes to another screen.
 */
export function useEnSuSitio<T extends Readonly<{ id: string }>>(todos: readonly T[], clave: string): readonly T[] {
  const delante = useIsFocused();
  const [orden, ordenar] = useState(() => ({ clave, delante, ids: todos.map(({ id }) => id) }));
  const vale = orden.clave === clave && orden.delante === delante;
  const nuevos = new Map(todos.map((uno) => [uno.id, uno]));
  const siguen = vale ? orden.ids.flatMap((id) => nuevos.get(id) ?? []) : [];
  for (const { id } of siguen) nuevos.delete(id);
  const lista = [...siguen, ...nuevos.values()];
  if (!vale || nuevos.size) ordenar({ clave, delante, ids: lista.map(({ id }) => id) });
  return lista;
}
