import { useEffect, useState } from 'react';
import { teclado } from '@/device/teclado';

/** Height of the keyboard on screen, 0 while it is closed. */
export function useAlturaTeclado(): number {
  const [altura, ponerAltura] = useState(0);
  useEffect(() => teclado.alCambiar((estado) => ponerAltura(estado.altura)), []);
  return altura;
}

export function useTecladoAbierto(): boolean {
  const [abierto, ponerAbierto] = useState(false);
  useEffect(() => teclado.alCambiar((estado) => ponerAbierto(estado.abierto)), []);
  return abierto;
}
