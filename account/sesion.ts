import { type Session } from '@supabase/supabase-js';
import { crearEmisor } from '@/core/emisor';
import { falloDe } from '@/core/peticiones';
import { cola } from '@/core/repo';
import { olvidarSesionGuardada, sesionGuardada, supabase } from '@/core/supabase';
import { confirmar, type OpcionesConfirmar } from '@/ui/ventanas/peticiones';
import { borrarLocal } from './borrado';

const salida = crearEmisor();

/**
 * Tells who is signed in: first whoever the phone remembers, which needs no network, then of every change. Null is
 * nobody; a session that ends also empties the phone.
 */
export function seguirSesion(oyente: (sesion: Session | null) => void): () => void {
  let dicho = false;
  const decir = (sesion: Session | null) => {
    dicho = true;
    oyente(sesion);
  };
  const { data } = supabase.auth.onAuthStateChange((suceso, sesion) => {
    if (suceso === 'SIGNED_OUT') {
      void borrarLocal();
      decir(null);
    } else if (sesion) decir(sesion); // without one there was only no network to renew it
  });
  const quitar = salida.suscribir(() => decir(null));
  void sesionGuardada().then((sesion) => {
    if (!dicho) decir(sesion);
  });
  return () => {
    dicho = true;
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
  if (error?.code === 'user_banned' || error?.code === 'user_not_found') return cerrarSesion();
  if (!data.user) return;
  const perfil = await supabase.rpc('mi_perfil').maybeSingle();
  if (!perfil.error && (!perfil.data || perfil.data.estado === 'baja')) await cerrarSesion();
}

/** Asks the server to close the own account. Answers what went wrong, or null: then the phone is empty. */
export async function eliminarMiCuenta(): Promise<string | null> {
  const fallo = falloDe(await supabase.rpc('solicitar_baja_cuenta'));
  if (fallo) return fallo;
  await acabar();
  await borrarLocal();
  return null;
}
