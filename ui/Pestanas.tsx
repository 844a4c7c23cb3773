import { Pressable, StyleSheet, View } from 'react-native';
import { Holgura } from './Holgura';
import { C } from './tokens';
import { Txt } from './Txt';

export type OpcionPestana = { k: string; texto: string };

type Props = {
  items: readonly OpcionPestana[];
  /** The `k` of the segment that is on. */
  activa: string | null | undefined;
  onCambiar: (k: string) => void;
};

/** A segmented control: one of a few views or values. Longer labels get wider segments. */
export function Pestanas({ items, activa, onCambiar }: Props) {
  return (
    <View role="tablist" style={e.pista}>
      {items.map(({ k, texto }) => {
        const elegida = k === activa;
        return (
          <Pressable
            key={k}
            role="tab"
            aria-selected={elegida}
            onPress={() => onCambiar(k)}
            style={({ pressed }) => [e.pestana, elegida ? e.elegida : pressed && { backgroundColor: C.borde }]}
          >
            <Holgura n={4} />
            <Txt f="textoSemi" s={15} c={elegida ? '#FFFFFF' : C.tinta} numberOfLines={1}>
              {texto}
            </Txt>
          </Pressable>
        );
      })}
    </View>
  );
}

const e = StyleSheet.create({
  pista: {
    flexDirection: 'row',
    minHeight: 40,
    padding: 1,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: C.borde,
    backgroundColor: C.gris,
  },
  pestana: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 8,
  },
  elegida: { backgroundColor: C.azul },
});
