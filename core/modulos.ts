import { useMiEscuela } from './ajustesEscuela';

/**
 * What a school has switched on. A school that never chose has its agenda with both rights of its teachers, and nothing
 * else: the first three are on unless false, the others only when true.
 */
export type Modulos = Readonly<{
  agenda?: boolean;
  /** Teachers who are not heads may make, move and delete slots of their own agenda… */
  huecos_profesor?: boolean;
  /** …and put students in and out of them. */
  alumnos_profesor?: boolean;
  examen_profesor?: boolean;
  /** The planner proposes the week to the office. */
  borrador?: boolean;
  app_alumno?: boolean;
  reservas?: boolean;
  chat?: boolean;
}>;

const SIN_ELEGIR: Modulos = {};

/** The switches of the user's own school. */
export const useModulos = (): Modulos => useMiEscuela()?.ajustes?.modulos ?? SIN_ELEGIR;
