import { type Ref } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useMedidaLetra } from './medidaLetra';

type Props = ViewProps & {
  ref?: Ref<View>;
  /** What it needs at the phone's normal text size. */
  ancho: number;
};

/** Takes the room that is left in a row that wraps. With large text, where that is too little, it gets its own line. */
export function Columna({ ancho, style, ...resto }: Props) {
  const flexBasis = useMedidaLetra(ancho);
  return <View {...resto} style={[e.columna, style, { flexBasis }]} />;
}

/**
 * For whatever grows in a row that wraps. It must not shrink: of a row's only child that does both, the phone's layout
 * takes no heed of how wide it is, and never wraps.
 */
export const CRECE = { flexGrow: 1, flexShrink: 0, maxWidth: '100%' } as const;

const e = StyleSheet.create({ columna: CRECE });
