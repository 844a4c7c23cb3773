import { type ComponentProps } from 'react';
import { Fila } from '@/ui/campos/Fila';

/** A hidden field. `autoComplete` tells password managers which of the passwords it is. */
export function FilaClave(props: ComponentProps<typeof Fila> & { autoComplete: 'current-password' | 'new-password' }) {
  return <Fila secureTextEntry autoCapitalize="none" autoCorrect={false} {...props} />;
}
