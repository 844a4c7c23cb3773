import { StyleSheet, View } from 'react-native';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { Txt } from '@/ui/texto/Txt';
import { type TinteApartado } from '@/ui/tintes';

type Props = { valor: string | number; unidad?: string; tinte: TinteApartado; s?: number };

/** A big figure and its unit. */
export function Cifra({ valor, unidad, tinte, s = 34 }: Props) {
  return (
    <View style={e.fila}>
      <TextoCorto f="titulo" s={s} lh={s + 4} ls={s > 40 ? -2 : -0.8} c={tinte.tinta} style={e.valor}>
        {valor}
      </TextoCorto>
      {!!unidad && (
        <Txt f="textoSemi" s={15} numberOfLines={2} style={e.unidad}>
          {unidad}
        </Txt>
      )}
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'baseline', gap: 4 },
  valor: { flexShrink: 0, paddingRight: 2 }, // the tight spacing would cut off the last digit's edge
  unidad: { flexShrink: 1 },
});
