// `npm run dev`: the app with fast refresh, against the same local backend as `npm start`.
import { join } from 'node:path';
import { ejecutar, preparar, RAIZ } from './preparar.mjs';

await preparar();
const servidor = `http://localhost:${process.env.PUERTO ?? 54321}`;
const backend = ejecutar(process.execPath, ['--import', 'tsx', join('backend', 'principal.ts')], {
  entorno: { DATOS: process.env.DATOS ?? join(RAIZ, 'datos') },
});
const app = ejecutar('npx', ['expo', 'start', '--web'], { entorno: { EXPO_PUBLIC_SERVIDOR: servidor } });
process.exit((await Promise.race([backend, app])) ? 0 : 1);
