import { type Glifo } from './glifos';

/** The pictures that the map's layers name. `assets/mapa/dibujar.mjs` draws them. */
export const IMAGENES: Record<'galon' | Glifo, number> = {
  galon: require('@/assets/mapa/galon.png'),
  g_stop: require('@/assets/mapa/stop.png'),
  g_ceda: require('@/assets/mapa/ceda.png'),
  g_semaforo: require('@/assets/mapa/semaforo.png'),
  g_paso_peatones: require('@/assets/mapa/paso_peatones.png'),
  g_glorieta: require('@/assets/mapa/glorieta.png'),
  g_limite_velocidad: require('@/assets/mapa/limite_velocidad.png'),
  g_entrada_prohibida: require('@/assets/mapa/entrada_prohibida.png'),
  g_sentido_obligatorio: require('@/assets/mapa/sentido_obligatorio.png'),
  g_giro_prohibido: require('@/assets/mapa/giro_prohibido.png'),
  g_carril_reservado: require('@/assets/mapa/carril_reservado.png'),
  g_zona_30: require('@/assets/mapa/zona_30.png'),
  g_baden: require('@/assets/mapa/baden.png'),
};
