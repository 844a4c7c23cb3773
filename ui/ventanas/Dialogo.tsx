import { type ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { C, R, SOMBRA } from '@/ui/tokens';
import { Ventana } from './Ventana';

type Props = {
  visible: boolean;
  /** Only asks; the caller turns `visible` off. */
  onCerrar: () => void;
  children: ReactNode;
};

/** A card in the middle of the screen. What does not fit between the status bar and the keyboard scrolls. */
export function Dialogo({ visible, onCerrar, children }: Props) {
  return (
    <Ventana visible={visible} onCerrar={onCerrar} fondo={C.velo} sitio="centro">
      <Tarjeta>{children}</Tarjeta>
    </Ventana>
  );
}

function Tarjeta({ children }: Pick<Props, 'children'>) {
  const { top } = useSafeAreaInsets();
  return (
    <ScrollView
      style={[e.tarjeta, { marginVertical: top + 8 }]}
      contentContainerStyle={e.contenido}
      keyboardShouldPersistTaps="handled"
      bounces={false}
      showsVerticalScrollIndicator={false}
    >
      {children}
    </ScrollView>
  );
}

const e = StyleSheet.create({
  tarjeta: {
    flexGrow: 0,
    alignSelf: 'stretch',
    marginHorizontal: 26,
    borderRadius: R.xl,
    backgroundColor: C.superficie,
    ...SOMBRA.dialogo,
  },
  contenido: { alignItems: 'center', gap: 12, paddingTop: 28, paddingHorizontal: 24, paddingBottom: 20 },
});
