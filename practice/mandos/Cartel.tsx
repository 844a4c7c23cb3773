import { StyleSheet, View } from 'react-native';
import { Txt } from '@/ui/texto/Txt';
import { C, R } from '@/ui/tokens';

type Props = { texto: string; grave?: boolean };

/** A warning among the figures of the class. Two lines of it are as high as the student's name that it covers. */
export function Cartel({ texto, grave }: Props) {
  return (
    <View role="alert" style={[e.cartel, grave && e.grave]}>
      <Txt f="textoSemi" s={15} lh={18} c={grave ? '#FFFFFF' : C.avisoTexto}>
        {texto}
      </Txt>
    </View>
  );
}

const e = StyleSheet.create({
  cartel: {
    flexGrow: 1,
    justifyContent: 'center',
    paddingVertical: 7,
    paddingHorizontal: 14,
    borderRadius: R.campo,
    borderWidth: 1,
    borderColor: C.avisoBorde,
    backgroundColor: C.avisoFondo,
  },
  grave: { borderColor: C.rojo, backgroundColor: C.rojo },
});
