import { type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { dibujo } from '@/device/dibujo';

/** Where every drawing has its full size: a common phone. */
const ANCHO = 390;

/** From the card's edges. A drawing may lie partly beyond them. */
export type SitioDibujo = Readonly<Partial<Record<'top' | 'right' | 'bottom', number>>>;

/** Holds the drawing in the corner of a card, and makes it smaller where it would lie under the words. */
export function Rincon({ children, ...sitio }: SitioDibujo & { children: ReactNode }) {
  const { width } = useWindowDimensions();
  const scale = dibujo.junto(Math.min(1, (width / ANCHO) ** 1.5));
  return (
    <View style={[e.rincon, { transform: [{ scale }] }]}>
      <View style={[e.dibujo, sitio]}>{children}</View>
    </View>
  );
}

const e = StyleSheet.create({
  rincon: { ...StyleSheet.absoluteFill, transformOrigin: 'top right', pointerEvents: 'none' },
  dibujo: { position: 'absolute' },
});
