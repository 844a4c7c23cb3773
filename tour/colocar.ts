import { type Caja } from '@/ui/pantalla/medir';

/** `arriba` and `abajo`: what the system takes at both ends. */
export type Ventana = Readonly<{ ancho: number; alto: number; arriba: number; abajo: number }>;

export type Colocado = Readonly<{
  luz: Caja | null;
  /** Top of the bubble. */
  y: number;
  /** The edge on which it has an arrow. */
  flecha: 'arriba' | 'abajo' | null;
}>;

const MARGEN = 12;
const HUECO = 16;
/** So much of a long list tells what it is. */
const BASTANTE = 70;
/** A bubble with less room than this can't be read. */
const MINIMO = 240;

const entre = ({ alto, arriba, abajo }: Ventana) => ({ techo: arriba + MARGEN, suelo: alto - abajo - MARGEN });

/** The height that a bubble can have beside the light. */
export function hueco(luz: Caja, ventana: Ventana): number {
  const { techo, suelo } = entre(ventana);
  return Math.floor(Math.max(luz.y - HUECO - techo, suelo - HUECO - luz.y - Math.min(luz.h, BASTANTE)));
}

/** The height that it may have: more than that is scrolled. */
export function altoMaximo(luz: Caja | null, ventana: Ventana): number {
  const { techo, suelo } = entre(ventana);
  const libre = luz ? hueco(luz, ventana) : 0;
  return libre < MINIMO ? suelo - techo : libre;
}

/** Puts a bubble of this height beside the light, so that neither covers the other. */
export function colocar(luz: Caja | null, alto: number, ventana: Ventana): Colocado {
  const { techo, suelo } = entre(ventana);
  if (!luz) return { luz, y: Math.max(techo, (ventana.alto - alto) / 2), flecha: null };
  const encima = { luz, y: luz.y - HUECO - alto, flecha: 'abajo' } as const;
  const debajo = { luz, y: luz.y + luz.h + HUECO, flecha: 'arriba' } as const;
  const caben = [encima.y >= techo && encima, debajo.y + alto <= suelo && debajo].filter((sitio) => !!sitio);
  const baja = luz.y + luz.h / 2 > ventana.alto / 2;
  const elegido = baja ? caben[0] : caben.at(-1);
  if (elegido) return elegido;
  const h = suelo - alto - HUECO - luz.y;
  if (h >= BASTANTE) return { luz: { ...luz, h }, y: suelo - alto, flecha: 'arriba' };
  return { luz, y: baja ? techo : Math.max(techo, suelo - alto), flecha: null };
}
