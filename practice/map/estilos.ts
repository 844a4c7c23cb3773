import { type TemaMapa } from '@/core/preferencias';
import { config } from '@/device/config';
import { type PropsLienzo } from '@/device/tipos';
import { ESTILO_NOCHE } from './estiloNoche';

/** The base style of each theme. Under the aerial pictures lies the dark one, where they leave ground uncovered. */
export const ESTILOS: Record<TemaMapa, PropsLienzo['estilo']> = {
  dia: `${config.mapas}/styles/liberty`,
  noche: ESTILO_NOCHE,
  satelite: `${config.mapas}/styles/dark`,
};
