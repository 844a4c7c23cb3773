import { type Modulos } from '@/core/modulos';

/** What somebody may change in an agenda. */
export type PermisosDeAgenda = Readonly<{
  /** Make, move and delete slots. */
  huecos: boolean;
  /** Put students in and take them out. */
  alumnos: boolean;
}>;

/** `jefe`: heads the school of that agenda. The school's switches bind its teachers only. */
export const permisosAgenda = (modulos: Modulos, jefe: boolean): PermisosDeAgenda => ({
  huecos: jefe || (modulos.agenda !== false && modulos.huecos_profesor !== false),
  alumnos: jefe || (modulos.agenda !== false && modulos.alumnos_profesor !== false),
});
