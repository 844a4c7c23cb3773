import { StyleSheet, View } from 'react-native';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { type TinteApartado } from '@/ui/tintes';
import { C } from '@/ui/tokens';
import { CeldaMetrica, EtiquetaCelda, etiquetasDe, type Metrica } from './Metricas';

type Props = {
  items: readonly Metrica[];
  tinte?: TinteApartado;
  /** On a tinted ground. */
  blanco?: boolean;
  grande?: boolean;
};

const SIN_DATO = '—';

/** A row of labelled values inside a card. */
export function Celdas({ items, tinte, blanco, grande }: Props) {
  const fila = etiquetasDe(items);
  const fondo = blanco ? '#FFFFFF' : (tinte?.suave ?? C.gris2);
  return (
    <View style={[e.fila, { backgroundColor: fondo }, !tinte && e.borde]}>
      {items.map((metrica, i) => (
        <CeldaMetrica
          key={metrica.etiqueta}
          metrica={{ ...metrica, onPress: undefined }}
          style={[e.celda, i > 0 && e.raya, i > 0 && !tinte && { borderLeftColor: C.divisor }]}
        >
          <EtiquetaCelda texto={metrica.etiqueta} fila={fila} c={tinte?.texto} />
          <TextoCorto
            f="titulo"
            s={grande ? 24 : 16}
            c={metrica.valor === SIN_DATO ? C.dim3 : (metrica.color ?? tinte?.tinta)}
          >
            {metrica.valor}
          </TextoCorto>
        </CeldaMetrica>
      ))}
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', overflow: 'hidden', borderRadius: 12 },
  borde: { borderWidth: 1, borderColor: C.divisor },
  celda: { flex: 1, gap: 2, paddingVertical: 8, paddingHorizontal: 10 },
  raya: { borderLeftWidth: 1, borderLeftColor: 'rgba(0, 34, 48, 0.06)' },
});
