import { useState } from 'react';
import { type AlumnoLocal } from '@/core/registros';
import { useRepo } from '@/core/repo';
import { useSync } from '@/core/sync/estado';
import { enFormacion } from './estado';

const NADIE: readonly AlumnoLocal[] = [];

/**
 * The students for a list. A new phone lists nobody until everybody in training has come: otherwise cards would push in
 * under the finger, and a tap would open somebody else. When the download stops, it lists those who are there, and then
 * keeps to them until all have come.
 */
export function useAlumnos(): readonly AlumnoLocal[] {
  const { porVenir, online, fase } = useSync();
  const alumnos = useRepo(({ listarAlumnos }) => listarAlumnos());
  const [listados, listar] = useState(NADIE);
  if (porVenir !== 'enFormacion') return alumnos;
  if ((!online || fase === 'error') && listados !== alumnos) listar(alumnos);
  return listados;
}

/**
 * The students among whom somebody searches. Those who have finished come to a new phone group by group. Until another
 * search is typed they stay behind the others, in the order in which they come: if cards moved, a tap could open
 * somebody else.
 */
export function useBuscables(consulta: string): readonly AlumnoLocal[] {
  const alumnos = useAlumnos();
  const todos = useRepo(({ alumnosPorId }) => alumnosPorId());
  const llegan = useSync().porVenir === 'deAntes';
  const [busqueda, empezar] = useState({ consulta, llegaban: llegan });
  if (busqueda.consulta !== consulta) empezar({ consulta, llegaban: llegan });

  if (!llegan && !(busqueda.llegaban && consulta.trim())) return alumnos;
  const terminaron = [...todos.values()].filter((alumno) => alumno.estado !== 'baja' && !enFormacion(alumno));
  return [...alumnos.filter(enFormacion), ...terminaron];
}
