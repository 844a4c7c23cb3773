import { createContext } from 'react';
import { type ScrollView, type View } from 'react-native';
import { medir } from './medir';

/** Brings into sight what stands on a screen. The screen's frame answers to it. */
export const ALaVista = createContext<(vista: View) => void>(() => {});

/** React Native's types leave these out. */
export type Deslizante = ScrollView & View & { getInnerViewRef(): View | null };

/**
 * Scrolls as far as it takes to see all of `vista`. `margen`: what is covered at both ends of the scroll view, and the
 * room to leave there.
 */
export async function traer(
  scroll: Deslizante,
  vista: View,
  margen: Readonly<{ arriba: number; abajo: number }>,
): Promise<void> {
  const contenido = scroll.getInnerViewRef();
  const [marco, todo, suya] = await Promise.all([medir(scroll), contenido && medir(contenido), medir(vista)]);
  if (!marco || !todo || !suya) return;
  const sobra = suya.y + suya.h + margen.abajo - (marco.y + marco.h);
  const falta = marco.y + margen.arriba - suya.y;
  if (falta > 0 || sobra > 0) scroll.scrollTo({ y: marco.y - todo.y + (falta > 0 ? -falta : sobra), animated: true });
}
