import { BackHandler } from 'react-native';
import type { Atras } from './tipos';

export const atras: Atras = {
  retener() {
    const suscripcion = BackHandler.addEventListener('hardwareBackPress', () => true);
    return () => suscripcion.remove();
  },
};
