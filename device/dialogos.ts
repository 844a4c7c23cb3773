import { Alert } from 'react-native';
import type { Dialogos } from './tipos';

export const dialogos: Dialogos = {
  preguntar: (titulo, mensaje, botones) =>
    new Promise((responder) => {
      Alert.alert(
        titulo,
        mensaje,
        botones.map(({ texto, estilo }, i) => ({
          text: texto,
          style: estilo === 'cancelar' ? 'cancel' : estilo === 'destructivo' ? 'destructive' : 'default',
          onPress: () => responder(i),
        })),
        { cancelable: true, onDismiss: () => responder(null) },
      );
    }),
};
