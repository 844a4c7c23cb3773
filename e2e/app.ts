import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type BrowserContextOptions, type Page, type Route } from 'playwright-core';
import { afterAll, afterEach, beforeAll } from 'vitest';
import { abrirBackend, type BackendDePruebas, CLAVE } from '@/backend/pruebas';
import type { Guardado } from '@/device/telefono.web';
import { buscarChromium } from '@/scripts/chromium.mjs';

const RAIZ = join(import.meta.dirname, '..');
const WEBGL = [
  '--disable-gpu-compositing',
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
];

/** The location of a phone that gives it while the app is open. */
export const PERMITIDA = { permiso: 'enUso', responde: 'enUso', encendida: true, seEnciende: true } as const;

type Opciones = BrowserContextOptions & {
  /** What this phone remembers from before, see `Guardado`. */
  telefono?: Partial<Guardado>;
};

/**
 * The whole app for the tests of one file: a backend with the sample school, which also serves the built web app, and
 * a browser. Each phone is a fresh profile with the size of a common Android phone, in Spain.
 */
export function app() {
  let backend: BackendDePruebas;
  let navegador: Awaited<ReturnType<typeof chromium.launch>>;
  const abiertas: Page[] = [];
  /** Marks of the guided tour, which would lie over everything else. */
  let vistos: { name: string; value: string }[] = [];
  const sesiones: Record<string, Promise<BrowserContextOptions['storageState']>> = {};

  beforeAll(async () => {
    [backend, navegador] = await Promise.all([
      abrirBackend({ semilla: true, web: join(RAIZ, 'dist-pruebas') }),
      chromium.launch({ executablePath: await buscarChromium(), args: WEBGL, timeout: 0 }),
    ]);
    const personas = await backend.sql('select id from perfiles');
    vistos = personas.flatMap(({ id }) =>
      ['alumno', 'jefe', 'jefeClase', 'profesor'].map((guia) => ({ name: `kv:tutorial:${guia}:${id}`, value: '1' })),
    );
  });

  // A failing test leaves the picture of what the person saw.
  afterEach(async ({ task }) => {
    const fallo = task.result?.state === 'fail';
    for (const [n, pagina] of abiertas.splice(0).entries()) {
      if (fallo) {
        const carpeta = join(RAIZ, 'e2e', 'capturas');
        mkdirSync(carpeta, { recursive: true });
        await pagina.screenshot({ path: join(carpeta, `${task.name.replace(/\W+/g, '-')}-${n}.png`) }).catch(() => {});
      }
      await pagina.context().close();
    }
  });

  afterAll(async () => {
    await navegador?.close();
    await backend?.cerrar();
  });

  const velmora = {
    get backend() {
      return backend;
    },
    /** What the phone of somebody keeps who has signed in, once for all further ones of the same person. */
    sesionDe: (quien: string) =>
      (sesiones[quien] ??= (async () => {
        const pagina = await velmora.telefono();
        await entrar(pagina, quien);
        await pagina.getByRole('tab').first().waitFor();
        return pagina.context().storageState();
      })()),
    /** A phone that opens the app at a path. Errors that nobody caught fail the test that looks at `errores`. */
    async telefono(camino = '/', { telefono, ...opciones }: Opciones = {}): Promise<Page> {
      const contexto = await navegador.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        locale: 'es-ES',
        timezoneId: 'Europe/Madrid',
        baseURL: backend.url,
        storageState: { cookies: [], origins: [{ origin: backend.url, localStorage: vistos }] },
        ...opciones,
      });
      if (telefono) await contexto.addInitScript((inicio) => (window.__telefonoInicio = inicio), telefono);
      const pagina = await contexto.newPage();
      pagina.setDefaultTimeout(2 * 60_000); // on a busy machine everything takes several times as long
      abiertas.push(pagina);
      await pagina.goto(camino);
      return pagina;
    },
  };
  return velmora;
}

/** Signs in on the login screen. */
export async function entrar(pagina: Page, usuario: string, clave = CLAVE): Promise<void> {
  await pagina.getByRole('textbox', { name: 'Usuario' }).fill(usuario);
  await pagina.getByRole('textbox', { name: 'Contraseña' }).fill(clave);
  await pagina.getByRole('button', { name: 'Entrar' }).click();
}

/** Holds back what goes to a part of the server until `soltar`. */
export async function retener(pagina: Page, ruta: RegExp) {
  let soltar = () => {};
  const paso = new Promise<void>((listo) => (soltar = listo));
  await pagina.route(ruta, async (peticion) => {
    await paso;
    await peticion.continue();
  });
  return soltar;
}

/** The server does what it was asked for, and the answer gets lost. The app asks a second time by itself. */
export async function perder(peticion: Route): Promise<void> {
  await peticion.fetch();
  await peticion.abort();
}

/** Signs with a finger. */
export async function firmar(pagina: Page) {
  const zona = pagina.getByLabel('Zona de firma');
  await zona.hover({ position: { x: 20, y: 100 } }); // waits until the screen stands still
  const { x = 0, y = 0 } = (await zona.boundingBox()) ?? {};
  await pagina.mouse.down();
  await pagina.mouse.move(x + 90, y + 40, { steps: 5 });
  await pagina.mouse.move(x + 240, y + 130, { steps: 5 });
  await pagina.mouse.up();
}

/** The hours that a student can book. */
export const horas = (pagina: Page) => pagina.getByRole('button', { name: /^\d\d:\d\d/ });

/** At the end of a month they may all be in the next one. */
export async function esperarHoras(pagina: Page) {
  const ninguna = pagina.getByText(/huecos libres este mes/);
  await horas(pagina).or(ninguna).first().waitFor();
  if (await ninguna.isVisible()) await pagina.getByRole('button', { name: 'Mes siguiente' }).click();
  await horas(pagina).first().waitFor();
}
