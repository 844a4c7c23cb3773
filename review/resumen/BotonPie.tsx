import { Pressable, StyleSheet } from 'react-native';
import { FORMA } from '@/ui/marca';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';

type Props = {
  texto: string;
  /** Its spoken name, when that says more. */
  etiqueta?: string;
  /** Nothing is left to do here. */
  hecho?: boolean;
  onPress: () => void;
};

/** One of the things to do with a class. They stand in pairs, so that the map stays in sight. */
export function BotonPie({ texto, etiqueta = texto, hecho, onPress }: Props) {
  return (
    <Pressable
      role="button"
      aria-label={etiqueta}
      onPress={onPress}
      style={({ pressed }) => [e.boton, hecho && e.hecho, pressed && { opacity: 0.75 }]}
    >
      <Txt f="tituloSemi" s={14} lh={17} c={hecho ? '#FFFFFF' : C.tinta} centrado>
        {texto.replace(' (', '\n(')}
      </Txt>
    </Pressable>
  );
}

const e = StyleSheet.create({
  boton: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: FORMA.areaTactil,
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: C.borde,
    borderRadius: R.pill,
    backgroundColor: C.superficie,
  },
  hecho: { borderColor: C.ok, backgroundColor: C.ok },
});
