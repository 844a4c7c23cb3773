import { type View } from 'react-native';

export type Caja = Readonly<{ x: number; y: number; w: number; h: number }>;

/** Where it is in the window. Null: it has no size, or is gone. */
export const medir = (vista: View): Promise<Caja | null> =>
  new Promise((listo) => {
    setTimeout(listo, 1000, null);
    vista.measureInWindow((x, y, w, h) => listo(w > 0 && h > 0 ? { x, y, w, h } : null));
  });
