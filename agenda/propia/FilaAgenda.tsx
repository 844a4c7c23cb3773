import { type ReactNode, type Ref } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

type Props = {
  ref?: Ref<View>;
  /** The box with its hours. */
  hora: ReactNode;
  children: ReactNode;
  /** A button of its own, at the end. */
  boton?: ReactNode;
  /** A change of it is on its way to the server. */
  guardando?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  ultima: boolean;
};

/** A row of the day. */
export function FilaAgenda({ ref, hora, children, boton, guardando, onPress, onLongPress, ultima }: Props) {
  return (
    <View ref={ref} collapsable={false} style={[e.fila, !ultima && e.divisor]}>
      <Pressable
        role={onPress && 'button'}
        disabled={!onPress}
        onPress={onPress}
        onLongPress={onLongPress}
        style={({ pressed }) => [e.cuerpo, pressed && { backgroundColor: C.gris2 }]}
      >
        {hora}
        <View style={e.textos}>
          {children}
          {guardando && (
            <Txt f="textoSemi" s={14} c={C.azulTexto} aria-live="polite">
              Guardando…
            </Txt>
          )}
        </View>
      </Pressable>
      {boton}
    </View>
  );
}

/** Short texts and tags beside each other, as far as there is room. */
export const Detalles = ({ children }: { children: ReactNode }) => <View style={e.detalles}>{children}</View>;

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center', backgroundColor: C.superficie },
  divisor: { borderBottomWidth: 1, borderBottomColor: C.divisor },
  cuerpo: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 68, padding: 12 },
  textos: { flex: 1, alignItems: 'flex-start', gap: 4 },
  detalles: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 4 },
});
