import { useState } from 'react';
import { Button, View } from 'react-native';

/** Fails on demand, as no screen should. */
export default function Fallo() {
  const [rota, romper] = useState(false);
  if (rota) throw new Error('La pantalla no se puede dibujar');
  const fallar = () => {
    throw new Error('El botón ha fallado');
  };
  return (
    <View>
      <Button title="Romper la pantalla" onPress={() => romper(true)} />
      <Button title="Fallar al pulsar" onPress={fallar} />
    </View>
  );
}
