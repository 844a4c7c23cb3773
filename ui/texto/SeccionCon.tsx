import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { C } from '@/ui/tokens';
import { Seccion, Txt } from './Txt';

/** The heading of a section with something at its right: a count, a link. */
export function SeccionCon({ titulo, derecha }: { titulo: string; derecha?: ReactNode }) {
  return (
    <View style={e.fila}>
      <Seccion style={e.titulo}>{titulo}</Seccion>
      {typeof derecha === 'string' ? (
        <Txt f="textoSemi" s={14} c={C.dim} numberOfLines={2} style={e.texto}>
          {derecha}
        </Txt>
      ) : (
        derecha
      )}
    </View>
  );
}

const e = StyleSheet.create({
  fila: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  titulo: { flex: 1 },
  texto: { maxWidth: '60%', textAlign: 'right' },
});
