import { type QuePoner } from './HojaMenuPoner';

/** Where each tool is. The school's agenda puts a single class by itself. */
export const RUTA_PONER = {
  una: '/poner-clase',
  varias: '/poner-varias',
  semana: '/poner-semana',
  rellenar: '/poner-rellenar',
} as const satisfies Record<QuePoner, string>;
