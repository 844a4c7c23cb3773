import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { BotonRedondo } from '@/ui/botones/BotonRedondo';
import { IcoAtras } from '@/ui/iconos';
import { Titulo, Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { useVolver } from './volver';

type Props = {
  titulo: string;
  sub?: string;
  derecha?: ReactNode;
  /** Size of the title. */
  tam?: number;
  /** In place of going back. */
  onVolver?: () => void;
};

/** Opens a screen that lies above another. */
export function CabeceraVolver({ titulo, sub, derecha, tam = 24, onVolver }: Props) {
  const volver = useVolver();
  return (
    <View style={e.fila}>
      <BotonRedondo etiqueta="Volver" tam={44} onPress={onVolver ?? volver}>
        <IcoAtras size={18} />
      </BotonRedondo>
      <View style={e.textos}>
        <Titulo s={tam} lh={tam * 1.2} ls={-0.3}>
          {titulo}
        </Titulo>
        {!!sub && (
          <Txt s={14} c={C.dim}>
            {sub}
          </Txt>
        )}
      </View>
      {derecha}
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  textos: { flex: 1, gap: 3 },
});
