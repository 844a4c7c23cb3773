// What the map draws, as the features of its format: coordinates are [longitude, latitude].
import { type Falta } from '@/core/registros';
import { type Punto } from '@/device/tipos';
import { sinLugar } from '@/records/faltas';
import { claveGlifo } from './glifos';

type Lugar = Readonly<Punto>;
export type Puntos = readonly Lugar[];

export type Ruta = Readonly<{ id: string; puntos: Puntos; color: string }>;

/** What the map reads of a road element. */
export type ElementoEnMapa = Lugar & Readonly<{ id: string; tipo: string }>;

/** West, south, east, north. */
export type Caja = [oeste: number, sur: number, este: number, norte: number];

const coleccion = (features: GeoJSON.Feature[]): GeoJSON.FeatureCollection => ({ type: 'FeatureCollection', features });
const sitio = ({ lat, lng }: Lugar) => [lng, lat];
const rasgo = (geometry: GeoJSON.Geometry, properties: GeoJSON.GeoJsonProperties = {}): GeoJSON.Feature => ({
  type: 'Feature',
  geometry,
  properties,
});

export const VACIO = coleccion([]);

export const linea = (puntos: Puntos, propiedades?: GeoJSON.GeoJsonProperties): GeoJSON.Feature =>
  rasgo({ type: 'LineString', coordinates: puntos.map(sitio) }, propiedades);

/** One point is no line yet. */
export const trazado = (puntos: Puntos | null | undefined): GeoJSON.FeatureCollection =>
  puntos && puntos.length >= 2 ? coleccion([linea(puntos)]) : VACIO;

const conLinea = (rutas: readonly Ruta[]) => rutas.filter(({ puntos }) => puntos.length >= 2);

export const lineasDeRutas = (rutas: readonly Ruta[]): GeoJSON.FeatureCollection =>
  coleccion(conLinea(rutas).map(({ id, puntos, color }) => linea(puntos, { sesionId: id, color })));

export const iniciosDeRutas = (rutas: readonly Ruta[]): GeoJSON.FeatureCollection =>
  coleccion(
    conLinea(rutas).flatMap(({ puntos: [primero] }) =>
      primero ? [rasgo({ type: 'Point', coordinates: sitio(primero) })] : [],
    ),
  );

/** The faults that have a place, each with its index in the whole list: that is its number. */
export const pinesConLugar = (faltas: readonly Falta[]): { falta: Falta; i: number }[] =>
  faltas.map((falta, i) => ({ falta, i })).filter(({ falta }) => !sinLugar(falta));

/** The road elements that faults are linked to, as one text: it changes only when a link does. */
export const claveVinculos = (faltas: readonly Pick<Falta, 'elemento'>[]): string =>
  faltas.flatMap(({ elemento }) => elemento?.id || []).join('|');

/** Those that a fault is linked to are left out: its pin shows their picture. */
export function elementosSueltos(elementos: readonly ElementoEnMapa[], vinculos: string): GeoJSON.FeatureCollection {
  const vinculados = new Set(vinculos.split('|'));
  return coleccion(
    elementos
      .filter(({ id }) => !vinculados.has(id))
      .map((e) =>
        rasgo({ type: 'Point', coordinates: sitio(e) }, { id: e.id, tipo: e.tipo, icono: claveGlifo(e.tipo) }),
      ),
  );
}

/** The box around everything that has a place; null when nothing has. */
export function limites(...listas: (Puntos | null | undefined)[]): Caja | null {
  const caja: Caja = [Infinity, Infinity, -Infinity, -Infinity];
  for (const lista of listas) {
    for (const punto of lista ?? []) {
      const { lat, lng } = punto;
      if (sinLugar(punto) || !Number.isFinite(lat) || !Number.isFinite(lng)) continue;
      caja[0] = Math.min(caja[0], lng);
      caja[1] = Math.min(caja[1], lat);
      caja[2] = Math.max(caja[2], lng);
      caja[3] = Math.max(caja[3], lat);
    }
  }
  return caja[0] <= caja[2] ? caja : null;
}
