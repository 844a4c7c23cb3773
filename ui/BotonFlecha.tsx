import { Pressable, StyleSheet } from 'react-native';
import { Holgura } from './Holgura';
import { Sf } from './Sf';
import { type TinteApartado } from './tintes';

type Props = {
  atras?: boolean;
  /** Its spoken name: "Semana anterior". */
  etiqueta: string;
  onPress: () => void;
  tinte: TinteApartado;
  desactivado?: boolean;
};

/** Steps to the day, week or month before or after. */
export function BotonFlecha({ atras, etiqueta, onPress, tinte, desactivado }: Props) {
  return (
    <Pressable
      role="button"
      aria-label={etiqueta}
      disabled={desactivado}
      onPress={onPress}
      style={({ pressed }) => [e.circulo, pressed && { opacity: 0.6 }, desactivado && { opacity: 0.35 }]}
    >
      <Holgura n={6} />
      <Sf name={atras ? 'chevron.left' : 'chevron.right'} size={14} color={tinte.tinta} />
    </Pressable>
  );
}

const e = StyleSheet.create({
  circulo: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: '#FFFFFF',
  },
});
