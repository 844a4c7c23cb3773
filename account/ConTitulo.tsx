import { type ReactNode } from 'react';
import { View } from 'react-native';
import { Seccion } from '@/ui/texto/Txt';

/** A section of the settings under its heading. */
export function ConTitulo({ titulo, children }: { titulo: string; children: ReactNode }) {
  return (
    <View style={{ gap: 12 }}>
      <Seccion>{titulo}</Seccion>
      {children}
    </View>
  );
}
