export interface Azar {
  /** A whole number from `min` to `max`, both included. */
  entre(min: number, max: number): number;
  uno<T>(lista: readonly T[]): T;
}

/** Random-looking values, the same at every run (mulberry32). */
export function azar(semilla: number): Azar {
  let estado = Math.imul(semilla, 0x9e3779b1);
  const siguiente = () => {
    estado = (estado + 0x6d2b79f5) | 0;
    let t = Math.imul(estado ^ (estado >>> 15), estado | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
  const entre = (min: number, max: number) => min + Math.floor(siguiente() * (max - min + 1));
  return {
    entre,
    uno(lista) {
      const elegido = lista[entre(0, lista.length - 1)];
      if (elegido === undefined) throw new Error('An empty list has nothing to choose.');
      return elegido;
    },
  };
}
