import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { BLANCA } from '@/ui/tarjetas/Tarjeta';
import { R } from '@/ui/tokens';

/** The card that groups the rows (`Fila`) of a form. */
export function FormaTarjeta({ children }: { children: ReactNode }) {
  return <View style={e.tarjeta}>{children}</View>;
}

const e = StyleSheet.create({
  tarjeta: {
    ...BLANCA,
    borderRadius: R.tarjeta,
    paddingHorizontal: 20,
    paddingVertical: 4,
  },
});
