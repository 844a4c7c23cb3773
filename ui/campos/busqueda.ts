import { startTransition, useEffect, useState } from 'react';

const PAUSA = 150; // ms

/**
 * The text of a search field and how to change it. The field shows each letter at once; the list, which takes a slow
 * phone longer, follows when the typing pauses. For a component of its own, so that a letter draws nothing else.
 */
export function useBusqueda(onBuscar: (texto: string) => void, inicial = ''): [string, (texto: string) => void] {
  const [texto, ponerTexto] = useState(inicial);
  useEffect(() => {
    const espera = setTimeout(() => startTransition(() => onBuscar(texto)), PAUSA);
    return () => clearTimeout(espera);
  }, [texto, onBuscar]);
  return [texto, ponerTexto];
}
