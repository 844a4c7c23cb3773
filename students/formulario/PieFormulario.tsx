import { StyleSheet, View } from 'react-native';
import { Boton } from '@/ui/botones/Boton';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

type Props = {
  texto: string;
  /** What keeps the form from being saved. */
  impedimento: string | null;
  ocupado?: boolean;
  onPress: () => void;
};

export function PieFormulario({ texto, impedimento, ocupado, onPress }: Props) {
  return (
    <View style={e.pie}>
      {impedimento !== null && (
        <Txt s={14} c={C.dim} centrado>
          {impedimento}
        </Txt>
      )}
      <Boton texto={texto} desactivado={ocupado || impedimento !== null} onPress={onPress} />
    </View>
  );
}

const e = StyleSheet.create({ pie: { gap: 10 } });
