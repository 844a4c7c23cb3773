// Accounts of other people: what only the server may do with them.
import { type FilaDe } from '@/core/base';
import { type Tablas } from '@/core/esquema';
import { falloDe } from '@/core/peticiones';
import { sinPrisa, supabase } from '@/core/supabase';
import { config } from '@/device/config';
import { llamar, type Respuesta } from './fallos';

/** The platform's own school for trying things out. It stays out of every count. */
export const AUTOESCUELA_PRUEBA = config.escuelaPrueba;

/** These answer with a new password, which nobody can read a second time: they get all the time that they need. */
const CON_CLAVE = ['crear_profesor', 'crear_admin', 'dar_acceso_alumno', 'nueva_clave_alumno', 'restablecer_clave'];

/** Does something to an account. The caller says what it reads of the answer. */
export const invocar = <T = unknown>(cuerpo: { accion: string; [dato: string]: unknown }): Promise<Respuesta<T>> =>
  llamar<T>('admin', cuerpo, CON_CLAVE.includes(cuerpo.accion) ? sinPrisa : supabase);

/** For a new account whose answer got lost: it may be there all the same, and a second try would make another. */
export const sinSaberSiEsta = (lista: string): string =>
  `No ha llegado la respuesta. Antes de crear la cuenta otra vez, mira si ya está en ${lista}.`;

/** A school's office account. "crear" also opens one again; "desactivar" answers without access data. */
export const accionOficina = (accion: 'crear' | 'clave' | 'desactivar', autoescuela_id: string) =>
  llamar<{ usuario?: string; password?: string }>('oficina', { accion, autoescuela_id }, sinPrisa);

export type PerfilHallado = Readonly<Pick<Tablas['perfiles'], 'id' | 'nombre' | 'nickname' | 'rol' | 'autoescuela_id'>>;

/** The words of a typed text as search patterns. What means something to a filter only stands between words. */
export const patrones = (texto: string): string[] =>
  texto
    .split(/[\s%_,()]+/)
    .filter(Boolean)
    .map((palabra) => `%${palabra.replace(/[*\\]/g, '\\$&')}%`);

/** People who teach or head a school, by parts of their name. Null: the read failed. */
export async function buscarPerfiles(texto: string, cuantos = 6): Promise<readonly PerfilHallado[] | null> {
  const palabras = patrones(texto);
  if (texto.trim().length < 2 || !palabras.length) return [];
  const activos = supabase
    .from('perfiles')
    .select('id,nombre,nickname,rol,autoescuela_id')
    .eq('estado', 'activo')
    .in('rol', ['profesor', 'admin']);
  const { data } = await palabras
    .reduce((perfiles, palabra) => perfiles.ilike('nombre', palabra), activos)
    .order('nombre')
    .limit(cuantos);
  return data;
}

/** Puts somebody at the head of a school, who may also teach there. Answers what went wrong, or null. */
export async function ponerAlFrente(perfil_id: string, autoescuela_id: string, daClase: boolean) {
  const { error } = await invocar({ accion: 'vincular_admin', perfil_id, autoescuela_id });
  if (error !== null || !daClase) return error;
  const casa = await invocar({ accion: 'casa_admin', perfil_id, autoescuela_id });
  return casa.error === null ? null : `Ya la dirige, pero no se pudo marcar que da clase: ${casa.error}`;
}

/** `borrador`: the settings of the planner. Answers what went wrong, or null. */
export const guardarModulos = async (p_ae: string, p_modulos: object, p_borrador: object = {}) =>
  falloDe(await supabase.rpc('guardar_ajustes_modulos', { p_ae, p_modulos, p_borrador }));

/** Answers what went wrong, or null. */
export const guardarDniProfesor = async (p_perfil: string, p_dni: string) =>
  falloDe(await supabase.rpc('guardar_dni_profesor', { p_perfil, p_dni }));

export type FilaOficina = Readonly<FilaDe<'cuenta_oficina'>>;

/** Null: the school has no office account. */
export async function cuentaOficina(p_autoescuela: string): Promise<Respuesta<FilaOficina | null>> {
  const respuesta = await supabase.rpc('cuenta_oficina', { p_autoescuela }).maybeSingle();
  const error = falloDe(respuesta);
  return error === null ? { datos: respuesta.data, error } : { datos: null, error };
}
