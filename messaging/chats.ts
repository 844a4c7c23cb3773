// The list of chats, for the screens that show it and for the tab that counts what is unread.
import { type EntradaChat } from '@/core/chat';
import { crearEmisor } from '@/core/emisor';
import { crearMemoria, PROPIO, useRecordado } from '@/core/memoria';
import { sesionGuardada } from '@/core/sesionGuardada';
import { supabase } from '@/core/supabase';
import { aSolas, borrarLlavero, escribirLlavero } from './llavero';

/** In the server's order. */
export const misChats = crearMemoria<readonly EntradaChat[]>({
  pedir: async () => {
    const yo = await quien();
    const { data, error } = await supabase.rpc('mis_chats');
    if (error) return undefined;
    void aSolas(() => guardarNombres(yo, data ?? []));
    return data ?? [];
  },
});

const quien = async () => (await sesionGuardada())?.user.id;

/** In how many chats something waits. */
export const useSinLeer = (): number =>
  useRecordado(misChats, PROPIO)?.filter(({ sin_leer }) => sin_leer > 0).length ?? 0;

const entradaNombres = (yo: string) => `chat_nombres_${yo}`;
let guardados = '';

/** Who is who, for whatever shows notices outside the app: those name the sender by the id alone. */
async function guardarNombres(yo: string | undefined, chats: readonly EntradaChat[]) {
  const nombres = JSON.stringify(Object.fromEntries(chats.map(({ otro, nombre }) => [otro, nombre])));
  if (nombres === guardados || !yo || yo !== (await quien())) return;
  if (await escribirLlavero(entradaNombres(yo), nombres)) guardados = nombres;
}

/** For the sign-out. */
export const olvidarNombresChat = (yo: string | null): Promise<void> =>
  aSolas(async () => {
    guardados = '';
    if (yo) await borrarLlavero(entradaNombres(yo));
  });

/** Told at the sign-out. Whatever else keeps something of the chats in memory listens. */
export const olvido = crearEmisor();
export const olvidarChat = olvido.emitir;
