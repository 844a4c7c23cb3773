/** The kinds of road element that have a picture of their own. */
const DIBUJADOS = [
  'stop',
  'ceda',
  'semaforo',
  'paso_peatones',
  'glorieta',
  'limite_velocidad',
  'entrada_prohibida',
  'sentido_obligatorio',
  'giro_prohibido',
  'carril_reservado',
  'zona_30',
  'baden',
] as const;

export type Glifo = `g_${(typeof DIBUJADOS)[number]}`;

/** The key of a road element's picture. */
export const claveGlifo = (tipo?: string): Glifo => `g_${DIBUJADOS.find((uno) => uno === tipo) ?? 'baden'}`;
