import type { StyleSpecification } from '@maplibre/maplibre-react-native';

/** Takes the place of a style that does not load: in a car without coverage the track and the faults must still show. */
export const ESTILO_VACIO: StyleSpecification = {
  version: 8,
  name: 'vacio',
  sources: {},
  layers: [{ id: 'fondo', type: 'background', paint: { 'background-color': '#E9EEF2' } }],
};
