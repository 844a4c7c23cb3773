import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { dibujo } from '@/device/dibujo';
import { Isotipo, Logotipo } from '@/ui/Logo';
import { C } from '@/ui/tokens';

/** Hides the whole app behind the brand. `children` stand at the foot. */
export function Cortina({ children }: { children?: ReactNode }) {
  const cortina = useRef<View>(null);
  useLayoutEffect(() => dibujo.tomarFoco(cortina.current), []);
  return (
    <View ref={cortina} role="dialog" aria-modal aria-label="Velmora" style={e.cortina}>
      <StatusBar barStyle="light-content" />
      <View style={e.marca}>
        <Isotipo alto={80} color="#FFFFFF" />
        <Logotipo alto={24} color="#FFFFFF" />
      </View>
      {children}
    </View>
  );
}

const e = StyleSheet.create({
  cortina: {
    position: 'absolute',
    inset: 0,
    zIndex: 2, // above the notices
    backgroundColor: C.azul2,
  },
  marca: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 18 },
});
