import { type TextStyle } from 'react-native';
import { dibujo } from '@/device/dibujo';
import { F } from '@/ui/tokens';

/** Face, size and line height of a text or a field. Both platforms measure the same lines this way. */
export function letra(f: keyof typeof F, tam: number, linea?: number, tope?: number): TextStyle {
  return {
    fontFamily: dibujo.familia(F[f]),
    fontSize: dibujo.medida(tam, undefined, tope),
    includeFontPadding: false,
    ...(linea !== undefined && { lineHeight: dibujo.medida(linea, undefined, tope) }),
  };
}
