import { type ReactNode, useImperativeHandle, useRef } from 'react';
import { Pressable, StyleSheet, type TextInput, View } from 'react-native';
import { FORMA } from '@/ui/marca';
import { Columna } from '@/ui/texto/Columna';
import { letra } from '@/ui/texto/letra';
import { useMedidaLetra } from '@/ui/texto/medidaLetra';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { AREA_WEB, CAMPO_WEB, MAXIMO_LETRAS, type PropsCampo, useFoco } from './campo';
import { Entrada } from './Entrada';

type Props = PropsCampo & {
  etiqueta: string;
  /** The last row of its card has no line below. */
  ultima?: boolean;
  /** At the right end, for example the eye of a password. */
  derecha?: ReactNode;
};

/** Of the labels' column, at the phone's normal text size. */
export const ANCHO_ETIQUETA = 100;

/**
 * A labelled field, one row of a `FormaTarjeta`. The label takes the finger to the field too. With large text on a narrow
 * screen it stands above the field.
 */
export function Fila({ etiqueta, ultima, derecha, style, multiline, onFocus, onBlur, ref, ...resto }: Props) {
  const entrada = useRef<TextInput>(null);
  useImperativeHandle(ref, () => entrada.current as TextInput); // mounted by the time that anybody asks
  const width = useMedidaLetra(ANCHO_ETIQUETA);
  const { enfocado, manejadores } = useFoco({ onFocus, onBlur });
  return (
    <View style={[e.fila, !ultima && e.divisor]}>
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={() => entrada.current?.focus()}
        style={[e.etiqueta, { width }, multiline && e.arriba]}
      >
        <Txt s={15} c={enfocado ? C.azul : C.dim}>
          {etiqueta}
        </Txt>
      </Pressable>
      <Columna ancho={ANCHO_ETIQUETA} style={e.campo}>
        <Entrada
          ref={entrada}
          aria-label={etiqueta}
          placeholderTextColor={C.dim3}
          multiline={multiline}
          maxLength={MAXIMO_LETRAS}
          {...resto}
          {...manejadores}
          style={[letra('textoMedio', 16), e.entrada, multiline && e.varias, style]}
        />
        {derecha}
      </Columna>
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, minHeight: FORMA.altoControl },
  divisor: { borderBottomWidth: 1, borderBottomColor: C.divisor },
  etiqueta: { justifyContent: 'center', paddingVertical: 8 },
  arriba: { justifyContent: 'flex-start', paddingTop: 16 },
  campo: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  // The field fills the row's height and reaches to the label, so that a finger finds it.
  entrada: {
    flex: 1,
    minWidth: 0,
    minHeight: FORMA.altoControl,
    marginLeft: -14,
    paddingLeft: 14,
    paddingVertical: 14,
    color: C.tinta,
    ...CAMPO_WEB,
  },
  varias: { minHeight: 92, textAlignVertical: 'top', ...AREA_WEB },
});
