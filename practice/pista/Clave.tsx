import { View } from 'react-native';
import { Txt } from '@/ui/texto/Txt';
import { TINTE } from '@/ui/tintes';

const { fondo, tinta } = TINTE.flota;

type Props = { k: string; lado?: number; llena?: boolean; redonda?: boolean };

/** The letters by which the exam names a manoeuvre. */
export function Clave({ k, lado = 34, llena, redonda }: Props) {
  return (
    <View
      style={{
        width: lado,
        height: lado,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: redonda ? lado / 2 : 10,
        backgroundColor: llena ? tinta : fondo,
      }}
    >
      <Txt f="titulo" s={k.length > 1 ? 11 : 16} lh={20} c={llena ? '#FFFFFF' : tinta} maxFontSizeMultiplier={1.1}>
        {k}
      </Txt>
    </View>
  );
}
