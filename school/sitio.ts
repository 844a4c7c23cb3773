import { createContext, use } from 'react';
import { type Href, useRouter } from 'expo-router';

/** Heads manage a school in one stack of screens and look at its figures in another; both have the same screens. */
export type SitioJefe = Readonly<{
  modo: 'gestion' | 'analisis';
  /** Where the stack begins. */
  base: '/autoescuela' | '/analisis' | '/jefe/panel' | '/jefe/analisis';
}>;

/** The stack around a screen. Tabs stay alive behind one another, so the address bar doesn't tell. */
export const Sitio = createContext<SitioJefe>({ modo: 'gestion', base: '/autoescuela' });

type Pantalla = 'agenda-escuela' | 'agenda' | 'profesores' | 'vehiculos' | 'rendimiento' | 'estadisticas' | '[aid]';

/** Ways to other screens of the same stack. */
export function useRutasJefe() {
  const router = useRouter();
  const { base } = use(Sitio);
  return {
    verProfesor: (pid: string) => router.push({ pathname: `${base}/profesor/[pid]` as const, params: { pid } }),
    // Not every stack has every screen, and each offers only what it has.
    abrir: (pantalla: Pantalla, aid: string) =>
      router.push({ pathname: `${base}/${pantalla}`, params: { aid } } as unknown as Href),
  };
}
