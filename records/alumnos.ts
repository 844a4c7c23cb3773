import { useState } from 'react';
import { useIsFocused } from 'expo-router';
import { type AlumnoLocal } from '@/core/registros';

/**
 * Keeps a list of students still while somebody looks at it: all keep their places, and new ones are added at the end.
 * If cards moved, a tap could open the wrong student. The list takes the order of `alumnos` again whenever `clave`
 * changes, as after another search, and when the person goes to another screen.
 */
export function useEnSuSitio(alumnos: readonly AlumnoLocal[], clave: string): readonly AlumnoLocal[] {
  const delante = useIsFocused();
  const [orden, ordenar] = useState({ clave, delante, ids: alumnos.map(({ id }) => id) });
  const vale = orden.clave === clave && orden.delante === delante;
  const nuevos = new Map(alumnos.map((alumno) => [alumno.id, alumno]));
  const siguen = vale ? orden.ids.flatMap((id) => nuevos.get(id) ?? []) : [];
  for (const { id } of siguen) nuevos.delete(id);
  const lista = [...siguen, ...nuevos.values()];
  if (!vale || nuevos.size) ordenar({ clave, delante, ids: lista.map(({ id }) => id) });
  return lista;
}
