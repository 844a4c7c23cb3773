import { type ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { Portada } from '@/ui/tarjetas/Portada';
import { TINTE } from '@/ui/tintes';

type Props = Omit<ComponentProps<typeof Portada>, 'tinte' | 'dibujo'>;

export function PortadaExamen(props: Props) {
  return (
    <Portada
      {...props}
      tinte={TINTE.alumnos}
      dibujo={
        <View style={e.birrete}>
          <DibujoBirrete ancho={88} />
        </View>
      }
    />
  );
}

const e = StyleSheet.create({ birrete: { position: 'absolute', top: 8, right: 12 } });
