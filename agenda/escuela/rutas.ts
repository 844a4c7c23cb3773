import { useRouter, useSegments } from 'expo-router';

/** Opens a student's card on the school's own stack: heads who don't teach have another one. */
export function useAbrirFichaEscuela(): (id: string) => void {
  const router = useRouter();
  const pathname = useSegments()[0] === 'jefe' ? '/jefe/panel/alumnos/[id]' : '/autoescuela/alumnos/[id]';
  return (id) => router.push({ pathname, params: { id } });
}
