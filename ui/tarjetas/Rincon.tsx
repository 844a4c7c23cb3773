import { type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { dibujo } from '@/device/dibujo';

/** Where every drawing has its full size: a common phone. */
const ANCHO = 390;

/** Holds the drawing in the corner of a card, and makes it smaller where it would lie under the words. */
export function Rincon({ children }: { children: ReactNode }) {
  const { width } = useWindowDimensions();
  const scale = dibujo.junto(Math.min(1, (width / ANCHO) ** 1.5));
  return <View style={[e.rincon, { transform: [{ scale }] }]}>{children}</View>;
}

const e = StyleSheet.create({
  rincon: { ...StyleSheet.absoluteFill, transformOrigin: 'top right', pointerEvents: 'none' },
});
