import { type ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { dibujo } from '@/device/dibujo';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { C, R } from '@/ui/tokens';
import { Cristal } from './Cristal';
import { BLANCA } from './Tarjeta';

/** One key figure. */
export type Metrica = {
  /** Unique within its row. */
  etiqueta: string;
  valor: string | number;
  color?: string;
  onPress?: () => void;
  /** Bad news. */
  rojo?: boolean;
};

type Props = {
  items: readonly Metrica[];
  /** Over a map. */
  flotante?: boolean;
  /** With `flotante`: the map moves. */
  solido?: boolean;
};

/** A row of key figures. */
export function Metricas({ items, flotante, solido }: Props) {
  const celdas = items.map((metrica, i) => (
    <CeldaMetrica key={metrica.etiqueta} metrica={metrica} style={e.celda}>
      {i > 0 && <View style={[e.raya, flotante && e.rayaFlotante]} />}
      <TextoCorto f="titulo" s={flotante ? 24 : 28} c={metrica.color}>
        {metrica.valor}
      </TextoCorto>
      <EtiquetaCelda texto={metrica.etiqueta} c={metrica.onPress && metrica.color} s={12} ls={0.8} />
    </CeldaMetrica>
  ));
  if (!flotante) return <View style={[BLANCA, e.fila, { paddingVertical: 18 }]}>{celdas}</View>;
  return (
    <Cristal solido={solido} style={[e.fila, { paddingVertical: 12 }]}>
      {celdas}
    </Cristal>
  );
}

type PropsEtiqueta = { texto: string; c?: string; s?: number; ls?: number };

export function EtiquetaCelda({ texto, c = C.dim, s = 11, ls = 0.6 }: PropsEtiqueta) {
  return (
    <TextoCorto f="textoSemi" s={s} ls={ls} c={c}>
      {texto.toUpperCase()}
    </TextoCorto>
  );
}

type PropsCelda = { metrica: Metrica; style: StyleProp<ViewStyle>; children: ReactNode };

/** The box of one figure: read out as a whole, and a button when there is something behind it. */
export function CeldaMetrica({ metrica: { etiqueta, valor, onPress }, style, children }: PropsCelda) {
  const hablado = `${etiqueta}: ${valor}`;
  if (!onPress)
    return (
      <View accessible role="group" aria-label={hablado} style={[dibujo.recipiente, style]}>
        {children}
      </View>
    );
  return (
    <Pressable
      role="button"
      aria-label={hablado}
      onPress={onPress}
      style={({ pressed }) => [dibujo.recipiente, style, pressed && { opacity: 0.6 }]}
    >
      {children}
    </Pressable>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', borderRadius: R.tarjeta },
  celda: { flex: 1, alignItems: 'center', gap: 2, paddingHorizontal: 4 },
  raya: { position: 'absolute', left: 0, top: 2, bottom: 2, width: 1, backgroundColor: C.divisor2 },
  rayaFlotante: { backgroundColor: 'rgba(0, 34, 48, 0.08)' },
});
