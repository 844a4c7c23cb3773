// A teacher's habit lists on this phone, and their copy on the server that follows the teacher to other phones.
import { useEffect } from 'react';
import { crearEmisor, useEmisor } from '@/core/emisor';
import { escribirJSON, kv, leerJSON } from '@/core/kv';
import { usePerfil } from '@/core/perfil';
import { supabase } from '@/core/supabase';
import { AJUSTES_VACIOS, type AjustesHabitos, leerAjustes } from './ajustes';

// They outlive the sign-out: a change made without network still has to go up.
const claveDe = (yo: string) => `habitos_profesor:${yo}`;
const pendienteDe = (yo: string) => `habitos_profesor_pendiente:${yo}`;

const cambio = crearEmisor();
/** Uploads asked for since the app started: one for each change, and one for each try to send an old one. */
let pedidas = 0;
const subiendo = new Set<string>();

let leido = { yo: '', texto: null as string | null, ajustes: AJUSTES_VACIOS };

/** The same object until they change. */
export function ajustesHabitosDe(yo: string): AjustesHabitos {
  const texto = yo ? kv.leer(claveDe(yo)) : null;
  if (leido.yo !== yo || leido.texto !== texto) {
    leido = { yo, texto, ajustes: yo ? leerAjustes(leerJSON<unknown>(claveDe(yo), null)) : AJUSTES_VACIOS };
  }
  return leido.ajustes;
}

function poner(yo: string, ajustes: AjustesHabitos): void {
  escribirJSON(claveDe(yo), ajustes);
  cambio.emitir();
}

export function guardarAjustesHabitos(yo: string, ajustes: AjustesHabitos): void {
  escribirJSON(pendienteDe(yo), true);
  poner(yo, ajustes);
  void subir(yo);
}

/** One upload at a time, of what there is by then. What is asked for meanwhile comes after it. */
async function subir(yo: string): Promise<void> {
  pedidas += 1;
  if (subiendo.has(yo)) return;
  subiendo.add(yo);
  let atendida;
  do {
    atendida = pedidas;
    const fila = { perfil_id: yo, datos: ajustesHabitosDe(yo) };
    const { error } = await supabase.from('habitos_profesor').upsert(fila);
    if (!error && atendida === pedidas) escribirJSON(pendienteDe(yo), false);
  } while (atendida !== pedidas);
  subiendo.delete(yo);
}

/** Brings what was changed on another phone, unless this one has something to send. */
export async function bajarAjustesHabitos(yo: string): Promise<void> {
  if (leerJSON(pendienteDe(yo), false)) return subir(yo);
  const antes = pedidas;
  const { data } = await supabase.from('habitos_profesor').select('datos').eq('perfil_id', yo).maybeSingle();
  if (data && antes === pedidas) poner(yo, leerAjustes(data.datos));
}

/** The lists of the signed-in teacher, and how to change them. */
export function useAjustesHabitos(): [
  AjustesHabitos,
  cambiar: (cambio: (ajustes: AjustesHabitos) => AjustesHabitos) => void,
] {
  const yo = usePerfil()?.id ?? '';
  const ajustes = useEmisor(cambio, () => ajustesHabitosDe(yo));
  useEffect(() => {
    if (yo) void bajarAjustesHabitos(yo);
  }, [yo]);
  return [ajustes, (cambiar) => yo && guardarAjustesHabitos(yo, cambiar(ajustesHabitosDe(yo)))];
}
