// `npm start`: the web app and the local backend with its sample school, from one address.
import { join } from 'node:path';
import { ejecutar, preparar, RAIZ } from './preparar.mjs';
import { construirWeb } from './web.mjs';

await preparar();
const web = await construirWeb();
const bien = await ejecutar(process.execPath, ['--import', 'tsx', join('backend', 'principal.ts')], {
  entorno: { WEB: web, DATOS: process.env.DATOS ?? join(RAIZ, 'datos') },
});
process.exit(bien ? 0 : 1);
