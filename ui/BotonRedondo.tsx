import { type ReactNode } from 'react';
import { Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { Cristal } from './Cristal';
import { Holgura } from './Holgura';
import { FORMA } from './marca';
import { C } from './tokens';

type Props = {
  /** Its spoken name. */
  etiqueta: string;
  onPress: () => void;
  children: ReactNode;
  /** Diameter. */
  tam?: number;
  /** Of the circle; with `cristal`, of the control around it. */
  style?: StyleProp<ViewStyle>;
  plano?: boolean;
  cristal?: boolean;
  /** With `cristal`: the opaque form, over a moving map. */
  solido?: boolean;
  /** With `cristal`: switched on. */
  activo?: boolean;
};

export function BotonRedondo({ etiqueta, onPress, children, tam = 40, style, plano, cristal, solido, activo }: Props) {
  const holgura = <Holgura n={Math.max(6, (FORMA.areaTactil - tam) / 2)} />;
  const medida: ViewStyle = { width: tam, height: tam };
  const circulo: ViewStyle = { ...medida, borderRadius: tam / 2, alignItems: 'center', justifyContent: 'center' };

  if (cristal)
    return (
      <Pressable
        role="button"
        aria-label={etiqueta}
        aria-selected={activo}
        onPress={onPress}
        style={({ pressed }) => [medida, pressed && { opacity: 0.75 }, style]}
      >
        {holgura}
        <Cristal azul={activo} solido={solido} style={circulo}>
          {children}
        </Cristal>
      </Pressable>
    );

  return (
    <Pressable
      role="button"
      aria-label={etiqueta}
      onPress={onPress}
      style={({ pressed }) => [
        circulo,
        plano ? { backgroundColor: C.gris } : { backgroundColor: C.superficie, borderWidth: 1, borderColor: C.borde },
        pressed && { opacity: 0.7 },
        style,
      ]}
    >
      {holgura}
      {children}
    </Pressable>
  );
}
