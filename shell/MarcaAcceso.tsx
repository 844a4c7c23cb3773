import { StyleSheet, View } from 'react-native';
import { Isotipo, Logotipo } from '@/ui/Logo';
import { C } from '@/ui/tokens';

/** The brand above the login. `alto` is the word mark's height. */
export function MarcaAcceso({ alto = 34 }: { alto?: number }) {
  return (
    <View style={e.marca}>
      <Isotipo alto={alto * 1.5} color={C.azul} />
      <Logotipo alto={alto} color={C.tinta} />
    </View>
  );
}

const e = StyleSheet.create({ marca: { alignItems: 'center', gap: 18 } });
