import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { C, R, SOMBRA } from './tokens';

/** The card that groups the rows (`Fila`) of a form. */
export function FormaTarjeta({ children }: { children: ReactNode }) {
  return <View style={e.tarjeta}>{children}</View>;
}

const e = StyleSheet.create({
  tarjeta: {
    borderRadius: R.tarjeta,
    borderWidth: 1,
    borderColor: C.borde,
    paddingHorizontal: 20,
    paddingVertical: 4,
    backgroundColor: C.superficie,
    ...SOMBRA.tarjeta,
  },
});
