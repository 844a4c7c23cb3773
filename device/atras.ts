import { BackHandler } from 'react-native';
import type { Atras } from './tipos';

export const atras: Atras = {
  retener(alPulsar) {
    const suscripcion = BackHandler.addEventListener('hardwareBackPress', () => {
      alPulsar?.();
      return true;
    });
    return () => suscripcion.remove();
  },
};
