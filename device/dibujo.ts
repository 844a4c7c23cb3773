import { PixelRatio } from 'react-native';
import { type Dibujo } from './tipos';

/** Android scales texts and stands in for missing faces by itself, and each window there has a focus of its own. */
export const dibujo: Dibujo = {
  familia: (cara) => cara,
  medida: (puntos) => puntos,
  recipiente: {},
  junto: (escala) => escala / PixelRatio.getFontScale(),
  animacionNativa: true,
  menu: () => ({}),
  tomarFoco: () => () => {},
};
