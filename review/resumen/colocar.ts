// Faults that are put on the map once the class is over.
import { type ElementoDeFalta, type Falta } from '@/core/registros';
import { uuid } from '@/core/uuid';
import { type Punto } from '@/device/tipos';
import { sinLugar } from '@/records/faltas';
import { type Traza } from '@/records/trazas';
import { type ElementoVial, puntoMasCercanoEnRuta, UMBRAL_AJUSTE_M } from '@/review/vial/elementos';
import { elementosCerca } from '@/review/vial/zonas';

type Lugar = Readonly<Punto>;

/** A sign may stand further from the route than a finger may land. */
const SENAL_LEJOS_M = 60;
/** Within this a known sign is the one that the fault has to do with. */
const SENAL_JUNTO_M = 20;

/** The place of the route that somebody meant; null when it was none. */
export function enRuta(traza: Traza | null, { lat, lng }: Lugar, umbral = UMBRAL_AJUSTE_M): Lugar | null {
  const punto = traza && puntoMasCercanoEnRuta(traza, lat, lng);
  return punto && punto.distancia <= umbral ? { lat: punto.lat, lng: punto.lng } : null;
}

export const faltaEn = ({ lat, lng }: Lugar, elemento?: ElementoDeFalta): Falta => ({
  id: uuid(),
  t: Date.now(),
  lat,
  lng,
  tipo: '',
  gravedad: '',
  nota: '',
  origen: 'posterior',
  ...(elemento && { elemento }),
});

/** At a road element: the fault goes onto the route beside it. Null: the route does not pass there. */
export function faltaJuntoA({ id, tipo, fuente, lat, lng }: ElementoVial, traza: Traza): Falta | null {
  const punto = puntoMasCercanoEnRuta(traza, lat, lng);
  if (!punto || punto.distancia > SENAL_LEJOS_M) return null;
  return faltaEn(punto, { tipo, fuente, id, distancia: Math.round(punto.distancia), lat, lng });
}

/** The sign that a teacher placed by placing the fault. */
const idPropio = ({ id }: Falta) => `profesor:${id}`;

/** A sign that only this fault knows of goes along. */
export function movida(falta: Falta, { lat, lng }: Lugar): Falta {
  const { elemento } = falta;
  const suyo = elemento?.id === idPropio(falta);
  return { ...falta, lat, lng, movido: true, ...(suyo && { elemento: { ...elemento, lat, lng } }) };
}

/** A fault that has to do with a kind of sign gets the known one beside it, or one of its own. */
export function conCambio(falta: Falta, cambio: Partial<Falta>): Falta {
  const { elemento } = cambio;
  if (!elemento || elemento.id) return { ...falta, ...cambio };
  const { tipo } = elemento;
  const { lat, lng } = falta;
  const conocido = sinLugar(falta)
    ? undefined
    : elementosCerca(lat, lng, SENAL_JUNTO_M, 5).find((cerca) => cerca.elemento.tipo === tipo);
  const vinculo = conocido
    ? {
        id: conocido.elemento.id,
        distancia: Math.round(conocido.distancia),
        lat: conocido.elemento.lat,
        lng: conocido.elemento.lng,
      }
    : { id: idPropio(falta), distancia: 0, lat, lng };
  return { ...falta, ...cambio, elemento: { tipo, fuente: 'profesor', ...vinculo } };
}
