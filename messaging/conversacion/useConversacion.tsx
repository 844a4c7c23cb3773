import { type EntradaChat } from '@/core/chat';
import { PROPIO, useMemoria } from '@/core/memoria';
import { misChats } from '@/messaging/chats';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Esqueleto } from '@/ui/tarjetas/Esqueleto';

/**
 * The conversation as the list of chats has it: who it is with, and whether more can be written. Undefined while that is
 * being asked for, null when the list does not know it.
 */
export function useConversacion(alumno: string, otro: string): EntradaChat | null | undefined {
  const { datos, cargando } = useMemoria(misChats, PROPIO);
  const chat = datos?.find((entrada) => entrada.alumno_id === alumno && entrada.otro === otro);
  return chat ?? (cargando ? undefined : null);
}

export const Buscando = () => (
  <Pantalla>
    <CabeceraVolver titulo="Conversación" />
    <Esqueleto filas={1} />
  </Pantalla>
);
