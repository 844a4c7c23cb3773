import { StyleSheet, View } from 'react-native';
import Svg, { LinearGradient, Rect, Stop } from 'react-native-svg';
import { Isotipo, Logotipo } from '@/ui/Logo';
import { DEGRADADO, PALETA } from '@/ui/marca';
import { Txt } from '@/ui/texto/Txt';
import { C, COLORES_RUTA, R } from '@/ui/tokens';
import { Apartado } from './Apartado';

export function Colores() {
  const rutas = Object.fromEntries(COLORES_RUTA.map((color, i) => [`ruta ${i + 1}`, color]));
  return (
    <Apartado titulo="Marca y colores">
      <View style={e.marca}>
        <Isotipo alto={64} color={C.azul} />
        <Logotipo alto={32} color={C.tinta} />
      </View>
      <View style={[e.marca, { backgroundColor: C.azul2 }]}>
        <Isotipo alto={64} color="#FFFFFF" />
        <Logotipo alto={32} color="#FFFFFF" />
      </View>
      <Svg width="100%" height={24}>
        <LinearGradient id="degradado">
          {DEGRADADO.map(([en, color]) => (
            <Stop key={color} offset={en} stopColor={color} />
          ))}
        </LinearGradient>
        <Rect width="100%" height="100%" rx={12} fill="url(#degradado)" />
      </Svg>
      <View style={e.muestras}>
        {Object.entries({ ...PALETA, ...C, ...rutas }).map(([nombre, color]) => (
          <View key={nombre} style={e.muestra}>
            <View style={[e.color, { backgroundColor: color }]} />
            <Txt s={12} numberOfLines={1}>
              {nombre}
            </Txt>
          </View>
        ))}
      </View>
    </Apartado>
  );
}

const e = StyleSheet.create({
  marca: { flexDirection: 'row', alignItems: 'center', gap: 16, padding: 16, borderRadius: R.tarjeta },
  muestras: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  muestra: { width: 68, gap: 4 },
  color: { height: 40, borderRadius: 10, borderWidth: 1, borderColor: C.borde },
});
