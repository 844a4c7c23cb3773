import { type ReactNode } from 'react';
import { View } from 'react-native';
import { Seccion } from '@/ui/texto/Txt';

/** One chapter of the sample page. */
export function Apartado({ titulo, children }: { titulo: string; children: ReactNode }) {
  return (
    <View style={{ gap: 12 }}>
      <Seccion>{titulo}</Seccion>
      {children}
    </View>
  );
}
