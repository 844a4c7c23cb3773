import { auth } from './auth';
import { calendario as servicioCalendario } from './externos/calendario';
import { criterios } from './externos/criterios';
import { filtraciones } from './externos/filtraciones';
import { mapas } from './externos/mapas';
import { ortofoto } from './externos/ortofoto';
import { overpass } from './externos/overpass';
import { senales } from './externos/senales';
import { web } from './externos/web';
import { admin } from './funciones/admin';
import { avisoMensaje } from './funciones/aviso-mensaje';
import { calendario } from './funciones/calendario';
import { crmGoogle } from './funciones/crm-google';
import { login } from './funciones/login';
import { oficina } from './funciones/oficina';
import { json, type Protocolo } from './http';
import { rest } from './rest';

export const nada: Protocolo = async () => json(404, { message: 'Nothing here' });

/** What answers under which path; the first that fits. */
const PROTOCOLOS: readonly [camino: string, protocolo: Protocolo][] = [
  ['/rest/v1', rest],
  ['/auth/v1', auth],

  ['/functions/v1/admin', admin],
  ['/functions/v1/aviso-mensaje', avisoMensaje],
  ['/functions/v1/calendario', calendario],
  ['/functions/v1/crm-google', crmGoogle],
  ['/functions/v1/login', login],
  ['/functions/v1/oficina', oficina],
  ['/functions', nada],

  // Stand-ins for services of others, so that the app is whole without the internet.
  ['/externos/calendario', servicioCalendario],
  ['/externos/criterios', criterios],
  ['/externos/filtraciones', filtraciones],
  ['/externos/mapas', mapas],
  ['/externos/ortofoto', ortofoto],
  ['/externos/overpass', overpass],
  ['/externos/senales', senales],
  ['/externos/web', web],
  ['/externos', nada],
];

export const protocoloDe = (camino: string): Protocolo | undefined =>
  PROTOCOLOS.find(([inicio]) => `${camino}/`.startsWith(`${inicio}/`))?.[1];
