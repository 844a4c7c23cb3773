import { useState } from 'react';
import { Button, Text, View } from 'react-native';
import { contadorBuffer, estaRastreando, iniciarRastreo, pararRastreo } from '@/practice/rastreo';

/** Starts and stops the recording task alone, without a class around it. */
export default function Grabacion() {
  const [estado, ponerEstado] = useState('');
  const mirar = async () => ponerEstado(`${(await estaRastreando()) ? 'Grabando' : 'Parado'}: ${contadorBuffer()}`);
  return (
    <View>
      <Button
        title="Iniciar"
        onPress={async () =>
          ponerEstado((await iniciarRastreo({ id: 'taller', desde: Date.now() }, () => {})) ? 'Impedido' : 'Iniciado')
        }
      />
      <Button title="Parar" onPress={() => pararRastreo().then(mirar)} />
      <Button title="Mirar" onPress={mirar} />
      <Text role="status">{estado}</Text>
    </View>
  );
}
