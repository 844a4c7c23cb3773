/**
 * The settings of a build. The names stand here in full, because the bundler fills in nothing else.
 * The defaults are those of development, where the local backend serves everything from one address.
 */
const servidor = process.env.EXPO_PUBLIC_SERVIDOR || '/';

/** What begins with "/" stands beside the backend. Where the page itself is served from there, one build runs on any port. */
const origen = !servidor.startsWith('/')
  ? servidor
  : typeof document === 'undefined'
    ? 'http://localhost'
    : location.origin;

const direccion = (valor: string) => (valor.startsWith('/') ? origen + valor : valor).replace(/\/+$/, '');

/** Addresses end without "/". */
export const config = {
  servidor: direccion(servidor),
  /** The backend's public key. */
  clave: process.env.EXPO_PUBLIC_CLAVE || 'local',
  /** The platform's own test school. */
  escuelaPrueba: process.env.EXPO_PUBLIC_ESCUELA_PRUEBA || 'a0000000-0000-4000-8000-000000000003',
  web: direccion(process.env.EXPO_PUBLIC_WEB || '/externos/web'),
  mapas: direccion(process.env.EXPO_PUBLIC_MAPAS || '/externos/mapas'),
  ortofoto: direccion(process.env.EXPO_PUBLIC_ORTOFOTO || '/externos/ortofoto'),
  /** Several hosts of the same service, tried one after another. */
  overpass: (process.env.EXPO_PUBLIC_OVERPASS || '/externos/overpass,/externos/overpass,/externos/overpass')
    .split(',')
    .map(direccion),
  senales: direccion(process.env.EXPO_PUBLIC_SENALES || '/externos/senales'),
  filtraciones: direccion(process.env.EXPO_PUBLIC_FILTRACIONES || '/externos/filtraciones'),
  calendario: direccion(process.env.EXPO_PUBLIC_CALENDARIO || '/externos/calendario'),
  criterios: direccion(process.env.EXPO_PUBLIC_CRITERIOS || '/externos/criterios'),
};
