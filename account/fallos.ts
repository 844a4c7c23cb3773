// What a refused or lost request means to the person who reads it on a screen.
import { isAuthRetryableFetchError, type AuthError } from '@supabase/supabase-js';
import { SIN_ACTUALIZAR, SIN_MOTIVO, SIN_RESPUESTA } from '@/core/peticiones';
import { detalleError, supabase } from '@/core/supabase';

export type Respuesta<T> = { datos: T; error: null } | { datos: null; error: string };

/** Calls an edge function. These word their refusals themselves. */
export async function llamar<T>(funcion: string, cuerpo: object): Promise<Respuesta<T>> {
  const { data, error } = await supabase.functions.invoke<T>(funcion, { body: cuerpo });
  if (!error) return { datos: data as T, error: null }; // a success has an answer
  if (error.context?.status >= 500) return { datos: null, error: SIN_RESPUESTA }; // it may have done a part before
  const texto = await detalleError(error);
  if (texto === 'Acción desconocida' || error.context?.status === 404) return { datos: null, error: SIN_ACTUALIZAR };
  // The client's own words are English and say nothing: it got no answer, or a proxy's.
  return { datos: null, error: texto === error.message ? SIN_RESPUESTA : texto };
}

export const INCORRECTOS = 'Usuario o contraseña incorrectos.';
export const DESACTIVADA = 'Esta cuenta está desactivada. Habla con tu autoescuela.';

const DE_ACCESO: Readonly<Record<string, string>> = {
  invalid_credentials: INCORRECTOS,
  user_banned: DESACTIVADA,
  weak_password: 'Esa contraseña es demasiado fácil: elige otra más larga.',
  same_password: 'La contraseña nueva tiene que ser distinta de la actual.',
  over_request_rate_limit: 'Demasiados intentos. Espera unos minutos.',
};

/** The text for a failed sign-in or change of the own password. The service's own words are English. */
export const falloDeAcceso = (error: AuthError): string =>
  isAuthRetryableFetchError(error) ? SIN_RESPUESTA : (DE_ACCESO[error.code ?? ''] ?? SIN_MOTIVO);
