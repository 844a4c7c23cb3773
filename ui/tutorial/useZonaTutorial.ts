import { type RefObject, useEffect, useRef } from 'react';
import { type View } from 'react-native';
import { useNavigation } from 'expo-router';
import { apuntarZona } from './zonas';

/** For the view that the guided tour highlights under this id. Of several alike only one may have it. */
export function useZonaTutorial(id: string | undefined): RefObject<View | null> {
  const vista = useRef<View>(null);
  const navegacion = useNavigation();
  useEffect(
    () => (id ? apuntarZona(id, { vista, alFrente: () => navegacion.isFocused() }) : undefined),
    [id, navegacion],
  );
  return vista;
}
