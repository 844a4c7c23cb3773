import { type Session } from '@supabase/supabase-js';
import { crearAjuste, useAjuste } from '@/core/ajuste';
import { crearEmisor } from '@/core/emisor';
import { kv } from '@/core/kv';
import { falloDe } from '@/core/peticiones';
import { tomarFin } from '@/core/red';
import { cola } from '@/core/repo';
import { olvidarSesionGuardada, sesionGuardada, supabase } from '@/core/supabase';
import { confirmar, type OpcionesConfirmar } from '@/ui/ventanas/peticiones';
import { borrarLocal } from './borrado';
import { DESACTIVADA } from './fallos';

const salida = crearEmisor();

/** The account itself is gone or closed, not only this session. */
const CUENTA_CERRADA = ['user_banned', 'user_not_found'];

/** Outlives the wipe and a restart: the phone may close the app before anybody has read it. */
const DESPEDIDA = 'app_despedida';
const despedida = crearAjuste(
  () => kv.leer(DESPEDIDA),
  (texto) => void kv.guardar({ [DESPEDIDA]: texto }),
);

/** What the login has to say to somebody who did not sign out by hand. */
export const useDespedida = (): string | null => useAjuste(despedida);

/** To be called before the phone is emptied. */
function despedir(motivo: string) {
  const n = cola.leer().length;
  const perdidos = n === 1 ? 'Se ha perdido 1 cambio sin subir.' : `Se han perdido ${n} cambios sin subir.`;
  despedida.fijar(n ? `${motivo} ${perdidos}` : motivo);
}

/**
 * Tells who is signed in: first whoever the phone remembers, which needs no network, then of every change. Null is
 * nobody; a session that ends also empties the phone.
 */
export function seguirSesion(oyente: (sesion: Session | null) => void): () => void {
  let ultima: Session | null | undefined;
  const decir = (sesion: Session | null) => {
    ultima = sesion;
    if (sesion) despedida.fijar(null);
    oyente(sesion);
  };
  const perder = (fin: string | null) => {
    const cerrada = CUENTA_CERRADA.includes(fin ?? '');
    if (ultima !== null) despedir(cerrada ? DESACTIVADA : 'Tu sesión ha terminado. Vuelve a entrar.');
    void borrarLocal();
    decir(null);
  };
  const { data } = supabase.auth.onAuthStateChange((suceso, sesion) => {
    if (suceso === 'SIGNED_OUT') perder(tomarFin());
    else if (sesion) decir(sesion); // without one there was only no network to renew it
  });
  const quitar = salida.suscribir(() => decir(null));
  void sesionGuardada().then((sesion) => {
    if (ultima !== undefined) return;
    const fin = sesion ? null : tomarFin(); // it may have ended before anybody listened
    if (fin) perder(fin);
    else decir(sesion);
  });
  return () => {
    ultima = null;
    quitar();
    data.subscription.unsubscribe();
  };
}

/** Signs out on this phone and empties it. Never fails, and needs no network. */
export async function cerrarSesion(): Promise<void> {
  const sesion = await sesionGuardada();
  await acabar();
  if (sesion) void despedirse(sesion.access_token);
  await borrarLocal(sesion?.user.id);
}

/**
 * Not through the client's own sign-out: right after a start without network it takes half a minute, and would then end
 * the session of whoever has signed in meanwhile.
 */
async function acabar() {
  await olvidarSesionGuardada();
  salida.emitir();
}

/** The server learns of it if it can be reached. Calendars that were subscribed here hear nothing more. */
async function despedirse(token: string) {
  await supabase.rpc('mi_enlace_calendario', { p_nuevo: true }).setHeader('Authorization', `Bearer ${token}`);
  await supabase.auth.admin.signOut(token, 'local');
}

const avisoDeSalida = (pendientes: number): string => {
  if (!pendientes) return 'Los datos locales de este dispositivo se limpian.';
  return pendientes === 1
    ? 'Hay 1 cambio sin subir que se perderá.'
    : `Hay ${pendientes} cambios sin subir que se perderán.`;
};

/** What every "Cerrar sesión" does: asks first, and says how many changes have not reached the server. */
export async function salir(aviso = avisoDeSalida, opciones?: OpcionesConfirmar): Promise<void> {
  const seguro = await confirmar('¿Cerrar sesión?', aviso(cola.leer().length), {
    ok: 'Cerrar sesión',
    destructivo: true,
    ...opciones,
  });
  if (seguro) await cerrarSesion();
}

/** Signs out whoever has lost the account. Without an answer from the server nobody has. */
export async function comprobarCuenta(): Promise<void> {
  const { data, error } = await supabase.auth.getUser();
  if (CUENTA_CERRADA.includes(error?.code ?? '')) return expulsar();
  if (!data.user) return;
  const perfil = await supabase.rpc('mi_perfil').maybeSingle();
  if (!perfil.error && (!perfil.data || perfil.data.estado === 'baja')) await expulsar();
}

async function expulsar() {
  if (!(await sesionGuardada())) return; // the client has noticed too
  despedir(DESACTIVADA);
  await cerrarSesion();
}

/** Asks the server to close the own account. Answers what went wrong, or null: then the phone is empty. */
export async function eliminarMiCuenta(): Promise<string | null> {
  const fallo = falloDe(await supabase.rpc('solicitar_baja_cuenta'));
  if (fallo) return fallo;
  despedida.fijar('Tu cuenta se ha cerrado.');
  await acabar();
  await borrarLocal();
  return null;
}
