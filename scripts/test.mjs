// `npm test`: everything that must hold, on a machine where nothing is prepared. Steps that don't need each other
// run side by side; the output of a step is shown when it fails.
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buscarChromium } from './chromium.mjs';
import { preparar, RAIZ } from './preparar.mjs';

await preparar();
const CHROMIUM = await buscarChromium();
const informes = mkdtempSync(join(tmpdir(), 'velmora-'));
const cuenta = { bien: 0, mal: 0 };

/** Runs one step quietly. A test runner leaves its counts in a report of its own. */
async function paso(nombre, orden, { entorno = {}, informe } = {}) {
  const inicio = Date.now();
  const vida = setInterval(() => console.log(`  …  ${nombre}, ${segundos(inicio)}`), 30_000);
  let texto = '';
  const codigo = await new Promise((resolver) => {
    const proceso = spawn(orden, {
      cwd: RAIZ,
      shell: true,
      env: { ...process.env, CHROMIUM, NO_COLOR: '1', ...entorno },
    });
    proceso.stdout.on('data', (trozo) => (texto += trozo));
    proceso.stderr.on('data', (trozo) => (texto += trozo));
    proceso.on('exit', resolver);
  });
  clearInterval(vida);
  console.log(`  ${codigo === 0 ? 'ok' : 'NO'}  ${nombre}, ${segundos(inicio)}`);
  if (codigo !== 0) console.log(`\n${texto}\n`);
  const archivo = informe && join(informes, informe);
  if (archivo && existsSync(archivo)) {
    const { numPassedTests, numFailedTests, numFailedTestSuites } = JSON.parse(readFileSync(archivo, 'utf8'));
    cuenta.bien += numPassedTests;
    cuenta.mal += numFailedTests || (codigo === 0 ? 0 : numFailedTestSuites || 1);
  } else cuenta[codigo === 0 ? 'bien' : 'mal'] += 1;
  return codigo === 0;
}

const segundos = (inicio) => `${Math.round((Date.now() - inicio) / 1000)} s`;
const vitest = (proyecto) =>
  `npx vitest run --project ${proyecto} --reporter=dot --reporter=json --outputFile.json=${join(informes, proyecto)}`;

console.log('Velmora: checks and tests');
await paso('types of the routes', 'npx expo customize tsconfig.json');
await Promise.all([
  paso('format', 'npx prettier --check --log-level warn .'),
  paso('types, phone', 'npx tsc -p tsconfig.json'),
  paso('types, browser', 'npx tsc -p tsconfig.web.json'),
  paso('types, backend and tests', 'npx tsc -p tsconfig.node.json'),
  paso('lint', 'npx eslint --max-warnings 0 .'),
]);
// One bundler at a time: both write the same cache.
const paquetes = paso('Android bundle', 'npx expo export --platform android --output-dir dist-android', {
  entorno: { CI: '1', NODE_ENV: 'production' },
}).then(() => paso('web app', `node -e "import('./scripts/web.mjs').then((m) => m.construirWeb({ taller: true }))"`));
const [hayWeb] = await Promise.all([paquetes, paso('rules and backend', vitest('reglas'), { informe: 'reglas' })]);
if (hayWeb) await paso('the whole app in a browser', vitest('navegador'), { informe: 'navegador' });

console.log(`\n${cuenta.bien} passed, ${cuenta.mal} failed`);
process.exit(cuenta.mal ? 1 : 0);
