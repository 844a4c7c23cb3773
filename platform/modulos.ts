// Which tools a school's office, teachers and students have.
import { type Modulos } from '@/core/modulos';

export const MODULOS_POR_DEFECTO = {
  agenda: true,
  borrador: true,
  app_alumno: false,
  chat: false,
  reservas: false,
} as const satisfies Modulos;

export const modulosDe = (guardados: Modulos | null | undefined): Modulos => ({ ...MODULOS_POR_DEFECTO, ...guardados });

/** Turns one on with all that it needs, or off with all that hangs from it. */
export function cambiarModulo(modulos: Modulos, cual: keyof Modulos, valor: boolean): Modulos {
  let nuevos: Modulos = { ...modulos, [cual]: valor };
  if (valor && cual === 'reservas') nuevos = { ...nuevos, agenda: true, app_alumno: true, borrador: false };
  if (valor && cual === 'chat') nuevos = { ...nuevos, app_alumno: true };
  if (valor && cual === 'borrador') nuevos = { ...nuevos, agenda: true, reservas: false };
  if (!nuevos.agenda) nuevos = { ...nuevos, borrador: false, reservas: false };
  if (!nuevos.app_alumno) nuevos = { ...nuevos, chat: false, reservas: false };
  return nuevos;
}
