import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AreaTexto } from '@/ui/campos/AreaTexto';
import { Buscador } from '@/ui/campos/Buscador';
import { Fila } from '@/ui/campos/Fila';
import { FormaTarjeta } from '@/ui/campos/FormaTarjeta';
import { Interruptor } from '@/ui/campos/Interruptor';
import { Txt } from '@/ui/texto/Txt';
import { Apartado } from './Apartado';

export function Formularios() {
  const [nombre, ponerNombre] = useState('María de los Ángeles Fernández-Villaverde');
  const [avisos, ponerAvisos] = useState(true);
  return (
    <Apartado titulo="Formularios">
      <FormaTarjeta>
        <Fila etiqueta="Nombre" value={nombre} onChangeText={ponerNombre} />
        <Fila etiqueta="Contraseña" placeholder="Al menos 8 caracteres" secureTextEntry />
        <Fila etiqueta="Fecha de nacimiento" placeholder="dd/mm/aaaa" />
        <Fila etiqueta="Notas" placeholder="Solo las ven los profesores" multiline ultima />
      </FormaTarjeta>
      <Buscador placeholder="Buscar alumno" />
      <Buscador placeholder="Buscar en gris" plano />
      <AreaTexto placeholder="¿Qué ha pasado?" />
      <View style={e.ajuste}>
        <Txt style={{ flex: 1 }}>Avisarme antes de cada clase</Txt>
        <Interruptor etiqueta="Avisarme antes de cada clase" on={avisos} onCambiar={ponerAvisos} />
      </View>
    </Apartado>
  );
}

const e = StyleSheet.create({
  ajuste: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
});
