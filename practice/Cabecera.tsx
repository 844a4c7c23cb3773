import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MetricasCeldas } from '@/ui/tarjetas/MetricasCeldas';
import { km } from '@/ui/texto/formato';
import { cartelDePractica } from './clase/carteles';
import { type FotoClase } from './clase/claseEnCurso';
import { celdaReloj, useAhora } from './clase/tiempo';
import { Cartel } from './mandos/Cartel';

type Props = {
  foto: FotoClase;
  /** That the time is nearly up, while it has to be read. */
  fin: string | null;
  /** Why faults can't be spoken. */
  problemaVoz: string | null;
  onReloj: () => void;
  /** Lies over the figures for a moment. */
  encima: ReactNode;
  /** Above the figures. A warning takes its place. */
  alumno?: ReactNode;
};

/**
 * The figures of the class and whatever needs a word. Nothing of it ever moves what lies below: in a moving car the
 * thumb goes where a button was a moment ago.
 */
export function Cabecera({ foto, fin, problemaVoz, onReloj, encima, alumno }: Props) {
  const ahora = useAhora();
  const { sesion, gps } = foto;
  const textos = cartelDePractica(foto, ahora, { fin, voz: problemaVoz });
  const cartel = textos && <Cartel {...textos} />;
  return (
    <View style={e.cabecera}>
      {alumno !== undefined && <View style={e.ranura}>{cartel ?? alumno}</View>}
      <View>
        <MetricasCeldas
          items={[
            { ...celdaReloj(foto, ahora), onPress: onReloj },
            { etiqueta: 'km', valor: km(gps.metros) },
            { etiqueta: 'faltas', valor: sesion.eventos.length, rojo: true },
          ]}
        />
        {alumno === undefined && cartel && <View style={e.junto}>{cartel}</View>}
        {!!encima && <View style={e.encima}>{encima}</View>}
      </View>
    </View>
  );
}

const e = StyleSheet.create({
  cabecera: { gap: 8, zIndex: 1 },
  ranura: { minHeight: 52 },
  /** Beside the clock, which stays in sight. */
  junto: { position: 'absolute', top: 0, left: '34%', right: 0, minHeight: '100%' },
  encima: { position: 'absolute', top: 0, left: 0, right: 0 },
});
