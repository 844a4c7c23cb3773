// Where the light falls: finds a zone on the screen, scrolls it into sight and waits until it stands still.
import { type View } from 'react-native';
import { type Caja, medir } from '@/ui/pantalla/medir';
import { desplazables, vistaDeZona } from '@/ui/tutorial/zonas';
import { espera } from './camino';

export type Mirada = Readonly<{
  zona: string;
  /** Fills the window. Zones are measured against it. */
  lienzo: View | null;
  /** What is taken at both ends, as by the tab bar. */
  margen: Readonly<{ arriba: number; abajo: number }>;
  /** Whether there is room for a bubble beside the light. */
  cabe: (luz: Caja) => boolean;
}>;

const TIC = 120;
const INTENTOS = 30;
/** A busy phone begins to scroll a moment later. */
const ARRANQUE = 400;
/** Less than this of a zone is not worth lighting. */
const MINIMO = 24;
const HOLGURA = 6;
/** From the window's edges, for the ring around the light. */
const BORDE = 4;

async function cajas({ zona, lienzo }: Mirada): Promise<{ suya: Caja; ventana: Caja } | null> {
  const vista = vistaDeZona(zona);
  if (!vista || !lienzo) return null;
  const [suya, ventana] = await Promise.all([medir(vista), medir(lienzo)]);
  return suya && ventana && { suya: { ...suya, x: suya.x - ventana.x, y: suya.y - ventana.y }, ventana };
}

const mismo = (a: Caja, b: Caja) => Math.abs(a.x - b.x) + Math.abs(a.y - b.y) + Math.abs(a.h - b.h) < 2;

/** Once it no longer moves. */
async function quieta(mirada: Mirada, vigente: () => boolean) {
  let antes = await cajas(mirada);
  for (let i = 0; i < INTENTOS && vigente(); i++) {
    await espera(TIC);
    const ahora = await cajas(mirada);
    if (antes && ahora && mismo(antes.suya, ahora.suya)) return ahora;
    antes = ahora;
  }
  return antes;
}

/** What can be seen of it, with some room around. */
function visible({ suya, ventana }: { suya: Caja; ventana: Caja }, { arriba, abajo }: Mirada['margen']): Caja | null {
  const techo = Math.max(suya.y, arriba);
  const suelo = Math.min(suya.y + suya.h, ventana.h - abajo);
  if (suelo - techo < MINIMO) return null;
  const [x, y] = [Math.max(suya.x - HOLGURA, BORDE), techo - HOLGURA];
  const w = Math.min(suya.x + suya.w + HOLGURA, ventana.w - BORDE) - x;
  return { x, y, w, h: Math.min(suelo + HOLGURA, ventana.h - BORDE) - y };
}

/** Brings a zone's top to a height of the window. False: nothing that scrolls holds it. */
async function desplazar(zona: string, hasta: number): Promise<boolean> {
  const vista = vistaDeZona(zona);
  if (!vista) return false;
  const movidos = [...desplazables].map(async ({ contenido, scroll }) => {
    if (!(await medir(contenido))) return false; // hidden
    return new Promise<boolean>((listo) => {
      setTimeout(listo, 1000, false);
      vista.measureLayout(
        contenido,
        (_, y) => {
          scroll.scrollTo({ y: Math.max(0, y - hasta), animated: true });
          listo(true);
        },
        () => listo(false),
      );
    });
  });
  return (await Promise.all(movidos)).includes(true);
}

/** Null: there is nothing to light. */
export async function enfocar(mirada: Mirada, vigente: () => boolean): Promise<Caja | null> {
  const { zona, margen, cabe } = mirada;
  for (let vez = 0; ; vez++) {
    const halladas = await quieta(mirada, vigente);
    if (!halladas || !vigente()) return null;
    const { suya, ventana } = halladas;
    const entera = suya.y >= margen.arriba && suya.y + suya.h <= ventana.h - margen.abajo;
    const bien = entera && (vez > 0 || cabe(suya));
    if (bien || vez === 2 || !(await desplazar(zona, margen.arriba + 0.16 * ventana.h)))
      return visible(halladas, margen);
    await espera(ARRANQUE);
  }
}

/** Where it is by now; null while it is as it was. */
export async function movida(mirada: Mirada, antes: Caja | null): Promise<Caja | null> {
  const halladas = await cajas(mirada);
  const ahora = halladas && visible(halladas, mirada.margen);
  return ahora && !(antes && mismo(ahora, antes)) ? ahora : null;
}
