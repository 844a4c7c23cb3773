import { type RefObject } from 'react';
import { type ScrollView, type View } from 'react-native';

// What the guided tour can point at, and what it can scroll to get there. Screens write, the tour reads.

type Zona = {
  vista: RefObject<View | null>;
  /** Whether its screen is the one that the person sees. */
  alFrente: () => boolean;
};

const zonas = new Map<string, Set<Zona>>();

/** Screens stay mounted in other tabs and below others, so a zone may exist several times. */
export function apuntarZona(id: string, zona: Zona): () => void {
  const iguales = zonas.get(id) ?? new Set();
  zonas.set(id, iguales.add(zona));
  return () => {
    iguales.delete(zona);
  };
}

/** The view of a zone on the screen in front. */
export function vistaDeZona(id: string): View | null {
  for (const { vista, alFrente } of [...(zonas.get(id) ?? [])].reverse())
    if (vista.current && alFrente()) return vista.current;
  return null;
}

export type Desplazable = {
  /** Holds the content: zones are measured within it. */
  contenido: View;
  scroll: ScrollView;
};

/** The scroll views of all mounted screens. */
export const desplazables = new Set<Desplazable>();
