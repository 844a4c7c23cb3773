import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { rendirse } from './preparar.mjs';

/** The shell has no window of its own, which takes as much of the processor as the app does. */
const SIN_VENTANA = 'chromium-headless-shell';
const NOMBRES = [SIN_VENTANA, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

function enElCamino() {
  for (const carpeta of (process.env.PATH ?? '').split(delimiter))
    for (const nombre of NOMBRES) if (existsSync(join(carpeta, nombre))) return join(carpeta, nombre);
  return undefined;
}

/** The browser of the whole-app tests: the setting CHROMIUM, the PATH, or a fresh install where we may make one. */
export async function buscarChromium() {
  const puesto = process.env.CHROMIUM ?? enElCamino();
  if (puesto) return puesto;
  const puedeInstalar = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  if (puedeInstalar) {
    console.log('Installing Chromium for the tests (about a minute)…');
    try {
      execFileSync('apt-get', ['update', '-qq'], { stdio: ['ignore', 'ignore', 'inherit'] });
      execFileSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', SIN_VENTANA], {
        stdio: ['ignore', 'ignore', 'inherit'],
      });
    } catch {
      // The sentence below says what to do.
    }
  }
  return enElCamino() ?? rendirse('The browser tests need Chromium: install it, or name it in the setting CHROMIUM.');
}
