import { useState } from 'react';
import { type AlumnoLocal } from '@/core/registros';
import { useRepo } from '@/core/repo';
import { useAlumnos, useSync } from '@/core/sync/estado';
import { enFormacion } from './estado';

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
