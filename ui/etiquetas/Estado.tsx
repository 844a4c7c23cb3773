import { View } from 'react-native';
import { Txt } from '@/ui/texto/Txt';

export function Punto({ color, tam = 8 }: { color: string; tam?: number }) {
  return <View style={{ width: tam, height: tam, borderRadius: tam / 2, flexShrink: 0, backgroundColor: color }} />;
}

/** A status told by a dot and a word. */
export function Estado({ texto, color }: { texto: string; color: string }) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 6 }}>
      <Punto color={color} />
      <Txt f="textoSemi" s={14} c={color} style={{ flexShrink: 1 }}>
        {texto}
      </Txt>
    </View>
  );
}
