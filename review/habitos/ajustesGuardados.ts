// A teacher's habit lists on this phone, and their copy on the server that follows the teacher to other phones.
import { useEffect } from 'react';
import { crearEmisor, useEmisor } from '@/core/emisor';
import { escribirJSON, kv, leerJSON } from '@/core/kv';
import { usePerfil } from '@/core/perfil';
import { supabase } from '@/core/supabase';
import { unoTrasOtro } from '@/core/unoTrasOtro';
import {
  AJUSTES_VACIOS,
  type AjustesHabitos,
  type CambiosHabitos,
  cambiosEntre,
  conCambios,
  leerAjustes,
} from './ajustes';

// They outlive the sign-out: a change made without network still has to go up.
const claveDe = (yo: string) => `habitos_profesor:${yo}`;
const pendienteDe = (yo: string) => `habitos_profesor_pendiente:${yo}`;

const cambio = crearEmisor();
const enTurno = unoTrasOtro();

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

/** What the server has not confirmed. */
function pendientes(yo: string): CambiosHabitos {
  const guardado = leerJSON<CambiosHabitos | boolean>(pendienteDe(yo), false);
  if (typeof guardado === 'object') return guardado;
  return guardado ? cambiosEntre(AJUSTES_VACIOS, ajustesHabitosDe(yo)) : {}; // an older app noted no more than that
}

export function guardarAjustesHabitos(yo: string, ajustes: AjustesHabitos): void {
  escribirJSON(pendienteDe(yo), { ...pendientes(yo), ...cambiosEntre(ajustesHabitosDe(yo), ajustes) });
  poner(yo, ajustes);
  void igualarAjustesHabitos(yo);
}

/** Brings what was changed on another phone, and sends what was changed here. */
export const igualarAjustesHabitos = (yo: string): Promise<void> =>
  enTurno(async () => {
    const [esperaban, cambios] = [kv.leer(pendienteDe(yo)), pendientes(yo)];
    const tabla = supabase.from('habitos_profesor');
    const { data, error } = await tabla.select('datos').eq('perfil_id', yo).maybeSingle();
    if (error) return;
    const juntos = conCambios(data ? leerAjustes(data.datos) : ajustesHabitosDe(yo), cambios);
    const hay = Object.keys(cambios).length > 0;
    if (hay && (await tabla.upsert({ perfil_id: yo, datos: juntos })).error) return;
    if (kv.leer(pendienteDe(yo)) !== esperaban) return; // what has changed meanwhile has its own turn
    escribirJSON(pendienteDe(yo), false);
    poner(yo, juntos);
  });

/** The lists of the signed-in teacher, and how to change them. */
export function useAjustesHabitos(): [
  AjustesHabitos,
  cambiar: (cambio: (ajustes: AjustesHabitos) => AjustesHabitos) => void,
] {
  const yo = usePerfil()?.id ?? '';
  const ajustes = useEmisor(cambio, () => ajustesHabitosDe(yo));
  useEffect(() => {
    if (yo) void igualarAjustesHabitos(yo);
  }, [yo]);
  return [ajustes, (cambiar) => yo && guardarAjustesHabitos(yo, cambiar(ajustesHabitosDe(yo)))];
}
