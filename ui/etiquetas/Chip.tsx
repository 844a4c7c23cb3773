import { type ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Cristal } from '@/ui/tarjetas/Cristal';
import { R } from '@/ui/tokens';

type Props = { children: ReactNode; style?: StyleProp<ViewStyle>; solido?: boolean };

/** Holds small controls and labels over a map. */
export function Chip({ children, style, solido }: Props) {
  return (
    <Cristal solido={solido} style={[e.chip, style]}>
      {children}
    </Cristal>
  );
}

const e = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 40,
    paddingVertical: 8,
    paddingHorizontal: 14,
    borderRadius: R.pill,
  },
});
