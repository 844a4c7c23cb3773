import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useALaVista } from '@/ui/pantalla/aLaVista';
import { Aviso } from './Aviso';

/**
 * The warning that says why a tap did nothing, and what sets it; null takes it away. It comes into sight with every tap,
 * also when it says the same again: the button would seem dead.
 */
export function useAviso({ grave }: { grave?: boolean } = {}): [
  aviso: ReactNode,
  avisar: (texto: string | null) => void,
] {
  const [{ texto, vez }, poner] = useState<{ texto: string | null; vez: number }>({ texto: null, vez: 0 });
  return [
    texto !== null && <Respuesta key={vez} grave={grave} texto={texto} />,
    (nuevo) => poner((antes) => ({ texto: nuevo, vez: antes.vez + 1 })),
  ];
}

const Respuesta = (aviso: { texto: string; grave?: boolean }) => (
  <View ref={useALaVista()}>
    <Aviso {...aviso} />
  </View>
);
