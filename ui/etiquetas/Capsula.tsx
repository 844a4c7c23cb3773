import { StyleSheet, View } from 'react-native';
import { Linea, type PropsLinea } from '@/ui/texto/Linea';

/** The shape of the small labels. It is as wide as its text, whatever the layout around it does. */
export function Capsula({ fondo, style, s = 13, ...linea }: PropsLinea & { fondo: string }) {
  return (
    <View style={e.sitio}>
      <Linea s={s} {...linea} style={[e.capsula, { backgroundColor: fondo }, style]} />
    </View>
  );
}

const e = StyleSheet.create({
  sitio: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  capsula: { paddingVertical: 4, paddingHorizontal: 9, borderRadius: 12 },
});
