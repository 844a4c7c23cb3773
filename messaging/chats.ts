// The list of chats, for the screens that show it and for the tab that counts what is unread.
import { type EntradaChat } from '@/core/chat';
import { crearEmisor, useEmisor } from '@/core/emisor';
import { sesionGuardada, supabase } from '@/core/supabase';
import { aSolas, borrarLlavero, escribirLlavero } from './llavero';

const cambio = crearEmisor();
/** As last heard; null before. */
let chats: readonly EntradaChat[] | null = null;
let preguntas = 0;
let respondida = 0;

export const useChats = (): readonly EntradaChat[] | null => useEmisor(cambio, () => chats);

/** In how many chats something waits. */
export const useSinLeer = (): number => useEmisor(cambio, () => chats?.filter((chat) => chat.sin_leer > 0).length ?? 0);

/** Asks for the list anew. Null when that failed: what was known stays. */
export async function misChats(): Promise<readonly EntradaChat[] | null> {
  const pregunta = ++preguntas;
  const yo = await quien();
  if (!yo) return null;
  const { data, error } = await supabase.rpc('mis_chats');
  if (error || yo !== (await quien())) return null; // by now somebody else may use this phone
  const lista: readonly EntradaChat[] = data ?? [];
  if (pregunta > respondida) {
    respondida = pregunta;
    chats = lista;
    cambio.emitir();
    void aSolas(() => guardarNombres(yo, lista));
  }
  return lista;
}

const quien = async () => (await sesionGuardada())?.user.id;

const entradaNombres = (yo: string) => `chat_nombres_${yo}`;
let nombresGuardados = '';

/** Who is who, for whatever shows notices outside the app: those name the sender by the id alone. */
async function guardarNombres(yo: string, lista: readonly EntradaChat[]) {
  const nombres = JSON.stringify(Object.fromEntries(lista.map(({ otro, nombre }) => [otro, nombre])));
  if (nombres === nombresGuardados || yo !== (await quien())) return;
  if (await escribirLlavero(entradaNombres(yo), nombres)) nombresGuardados = nombres;
}

/** For the sign-out. */
export const olvidarNombresChat = (yo: string | null): Promise<void> =>
  aSolas(async () => {
    nombresGuardados = '';
    if (yo) await borrarLlavero(entradaNombres(yo));
  });

/** Told at the sign-out. Whatever keeps something of the chats in memory listens. */
export const olvido = crearEmisor();

export function olvidarChat(): void {
  chats = null;
  cambio.emitir();
  olvido.emitir();
}
