import { useRouter, useSegments } from 'expo-router';

/** The stack of a school's management that this screen stands in: heads who don't teach have one of their own. */
export const useBaseJefe = () => (useSegments()[0] === 'jefe' ? '/jefe/panel' : '/autoescuela');

/** Opens a student's card, above the screen. */
export function useAbrirFicha(): (id: string) => void {
  const router = useRouter();
  const base = useBaseJefe();
  return (id) => router.push({ pathname: `${base}/alumnos/[id]`, params: { id } });
}
