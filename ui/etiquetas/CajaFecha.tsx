import { StyleSheet, View } from 'react-native';
import { dibujo } from '@/device/dibujo';
import { useMedidaLetra } from '@/ui/texto/medidaLetra';
import { TextoCorto } from '@/ui/texto/TextoCorto';
import { type TinteApartado } from '@/ui/tintes';
import { C } from '@/ui/tokens';

type PropsCaja = {
  arriba: string;
  abajo?: string;
  s: number;
  ancho: number;
  fondo: string;
  /** Colours of the two lines. */
  c: readonly [string, string];
};

/** Boxes of one column are equally wide, at any text size. */
function Caja({ arriba, abajo, s, ancho, fondo, c }: PropsCaja) {
  return (
    <View style={[e.caja, { width: useMedidaLetra(ancho), backgroundColor: fondo }]}>
      <TextoCorto f="titulo" s={s} c={c[0]}>
        {arriba}
      </TextoCorto>
      {!!abajo && (
        <TextoCorto f="textoSemi" s={13} c={c[1]}>
          {abajo}
        </TextoCorto>
      )}
    </View>
  );
}

type PropsFecha = { arriba: string; abajo?: string; tinte: TinteApartado; ancho?: number };

/** A date, above its weekday or hour. */
export function CajaFecha({ tinte, ancho = 76, ...lineas }: PropsFecha) {
  return <Caja {...lineas} s={15} ancho={ancho} fondo={tinte.fondo} c={[tinte.tinta, tinte.texto]} />;
}

type PropsHora = {
  inicio: string;
  fin?: string;
  tinte: TinteApartado;
  /** A colour that fills the box, for what happens now. */
  fuerte?: string;
  apagada?: boolean;
};

/** From when to when. */
export function HoraCaja({ inicio, fin, tinte, fuerte, apagada }: PropsHora) {
  const colores = fuerte
    ? ({ fondo: fuerte, c: ['#FFFFFF', '#FFFFFF'] } as const)
    : apagada
      ? ({ fondo: '#F2F4F5', c: [C.dim, C.dim] } as const)
      : ({ fondo: tinte.fondo, c: [tinte.tinta, tinte.texto] } as const);
  return <Caja arriba={inicio} abajo={fin} s={17} ancho={64} {...colores} />;
}

const e = StyleSheet.create({
  caja: {
    ...dibujo.recipiente,
    flexShrink: 0,
    alignItems: 'center',
    paddingVertical: 6,
    paddingHorizontal: 4,
    borderRadius: 12,
  },
});
