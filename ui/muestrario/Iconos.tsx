import { StyleSheet, View } from 'react-native';
import { Medalla } from '@/ui/etiquetas/Medalla';
import * as iconos from '@/ui/iconos';
import { Sf } from '@/ui/Sf';
import { PAREJAS, type Simbolo } from '@/ui/simbolos';
import { C, R } from '@/ui/tokens';
import { Apartado } from './Apartado';

const { IcoEstrella, IcoOjo } = iconos;

export function Iconos() {
  return (
    <>
      <Apartado titulo="Iconos">
        <View style={e.fila}>
          {Object.entries(iconos).map(([nombre, Ico]) => (
            <Ico key={nombre} size={24} color={C.tinta} />
          ))}
          <IcoOjo tachado size={24} color={C.tinta} />
          <IcoEstrella llena size={24} color={C.ambar} />
        </View>
        <View style={[e.fila, e.oscura]}>
          {Object.entries(iconos).map(([nombre, Ico]) => (
            <Ico key={nombre} />
          ))}
        </View>
      </Apartado>
      <Apartado titulo="Símbolos">
        <View style={e.fila}>
          {Object.keys(PAREJAS).map((nombre) => (
            <Sf key={nombre} name={nombre as Simbolo} size={24} color={C.tinta} />
          ))}
        </View>
        <View style={e.fila}>
          {[0, 1, 2].map((puesto) => (
            <Medalla key={puesto} puesto={puesto} size={32} />
          ))}
        </View>
      </Apartado>
    </>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  oscura: { padding: 16, borderRadius: R.tarjeta, backgroundColor: '#7E929F' },
});
