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

/** What goes on with a module, or off, because it needs the one or excludes the other… */
const CON: Partial<Record<keyof Modulos, Modulos>> = {
  reservas: { agenda: true, app_alumno: true, borrador: false },
  chat: { app_alumno: true },
  borrador: { agenda: true, reservas: false },
};
/** …and what hangs from one that goes off. */
const SIN: typeof CON = {
  agenda: { borrador: false, reservas: false },
  app_alumno: { chat: false, reservas: false },
};

/** A switch with all that it takes along. It fits together with any other one, whichever comes first. */
export const cambiosDe = (cual: keyof Modulos, valor: boolean): Modulos => ({
  ...(valor ? CON : SIN)[cual],
  [cual]: valor,
});

export function cambiarModulo(modulos: Modulos, cual: keyof Modulos, valor: boolean): Modulos {
  const nuevos = { ...modulos, ...cambiosDe(cual, valor) };
  return { ...nuevos, ...(!nuevos.agenda && SIN.agenda), ...(!nuevos.app_alumno && SIN.app_alumno) };
}
