import { type ComponentProps } from 'react';
import { Stack } from 'expo-router';
import { C } from '@/ui/tokens';

/** The stack of a tab. Its screens draw their own headers. */
export function Pila(props: Pick<ComponentProps<typeof Stack>, 'screenLayout'>) {
  return <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: C.fondo } }} {...props} />;
}
