import { type RefObject, useEffect, useRef } from 'react';
import { type View } from 'react-native';
import { useNavigation } from 'expo-router';
import { apuntarZona } from './zonas';

/** For the view that the guided tour highlights under this id. */
export function useZonaTutorial(id: string): RefObject<View | null> {
  const vista = useRef<View>(null);
  const navegacion = useNavigation();
  useEffect(() => apuntarZona(id, { vista, alFrente: () => navegacion.isFocused() }), [id, navegacion]);
  return vista;
}
