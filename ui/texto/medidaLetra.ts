import { useWindowDimensions } from 'react-native';
import { dibujo } from '@/device/dibujo';

/** A length that grows with the phone's text size, for a box around a text of known length. */
export function useMedidaLetra(puntos: number): number {
  // On the phone by `fontScale`, in the browser by `medida`.
  return dibujo.medida(puntos * useWindowDimensions().fontScale);
}
