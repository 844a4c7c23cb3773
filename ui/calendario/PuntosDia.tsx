import { View } from 'react-native';

/** What a day has, as dots below its number. */
export const PuntosDia = ({ colores }: { colores: readonly string[] }) =>
  colores.map((color, i) => <View key={i} style={{ width: 5, height: 5, borderRadius: 3, backgroundColor: color }} />);
