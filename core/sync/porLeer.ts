// The students whom this phone still has to read whole, with all of their classes.

/** Ids of students, in the order in which they are read. */
export type PorLeer = Readonly<{
  /** Students in training, on a new phone. It shows its list of students once all of these have come. */
  enFormacion: readonly string[];
  /** Students who are new to the school, or whose data on this phone may be out of date. */
  otraVez: readonly string[];
  /** Students who have finished, on a new phone. */
  deAntes: readonly string[];
}>;

export const NADIE: PorLeer = { enFormacion: [], otraVez: [], deAntes: [] };

export const enOrden = ({ enFormacion, otraVez, deAntes }: PorLeer): string[] => [
  ...new Set([...enFormacion, ...otraVez, ...deAntes]),
];

/** Adds students to those who have to be read again, before all others there. */
export const pedir = (porLeer: PorLeer, alumnos: readonly string[]): PorLeer => ({
  ...porLeer,
  otraVez: [...new Set([...alumnos, ...porLeer.otraVez])],
});

/**
 * Takes students off the list, because they have been read. `ilegibles` are those whom the server could not read. So
 * that they keep nobody from coming, they go behind the others in training or, when none of these is missing, behind
 * those who have finished.
 */
export function tachar(porLeer: PorLeer, hechos: readonly string[], ilegibles: readonly string[]): PorLeer {
  const fuera = new Set([...hechos, ...ilegibles]);
  const quedan = (ids: readonly string[]) => ids.filter((id) => !fuera.has(id));
  const listas = {
    enFormacion: quedan(porLeer.enFormacion),
    otraVez: quedan(porLeer.otraVez),
    deAntes: quedan(porLeer.deAntes),
  };
  const cual = listas.enFormacion.length ? 'enFormacion' : listas.deAntes.length ? 'deAntes' : 'otraVez';
  return { ...listas, [cual]: [...listas[cual], ...ilegibles] };
}
