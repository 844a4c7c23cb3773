import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { BotonFlecha } from '@/ui/botones/BotonFlecha';
import { Txt } from '@/ui/texto/Txt';
import { type TinteApartado } from '@/ui/tintes';

type Props = {
  titulo: string;
  /** What the arrows step by. */
  que: 'Día' | 'Semana' | 'Mes' | 'Año';
  /** -1 or 1. */
  onPaso: (paso: number) => void;
  tinte: TinteApartado;
  sinAnterior?: boolean;
  sinSiguiente?: boolean;
  /** Below the title. */
  children?: ReactNode;
};

/** A day, week or month between the arrows to its neighbours. */
export function ConFlechas({ titulo, que, onPaso, tinte, sinAnterior, sinSiguiente, children }: Props) {
  return (
    <View style={e.fila}>
      <BotonFlecha
        atras
        etiqueta={`${que} anterior`}
        tinte={tinte}
        desactivado={sinAnterior}
        onPress={() => onPaso(-1)}
      />
      <View style={e.centro}>
        <Txt role="heading" aria-live="polite" f="tituloSemi" s={17} lh={22} c={tinte.tinta} centrado>
          {titulo}
        </Txt>
        {children}
      </View>
      <BotonFlecha etiqueta={`${que} siguiente`} tinte={tinte} desactivado={sinSiguiente} onPress={() => onPaso(1)} />
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  centro: { flex: 1, alignItems: 'center', gap: 4 },
});
