// What fingers draw on a pad.
import { type Punto } from './trazo';

/** As both phone and browser tell of it. */
type Toque = Readonly<{ identifier: string; pageX: number; pageY: number; locationX: number; locationY: number }>;
type Zona = Readonly<{ width: number; height: number }>;

const dentro = (valor: number, tope: number) => Math.min(tope, Math.max(0, valor));

export function crearPincel() {
  let pinceladas: Punto[][] = [];
  let esquina = { x: 0, y: 0 };
  /** The hand that holds the phone may touch it too, so each finger has a line of its own. */
  const lineas = new Map<string, Punto[]>();

  const lugar = ({ pageX, pageY }: Toque): Punto => [pageX - esquina.x, pageY - esquina.y];

  return {
    pinceladas: (): readonly (readonly Punto[])[] => pinceladas,
    /** The first finger is on the pad. Later on, a phone measures `locationX` in whatever lies under the finger by then. */
    situar({ pageX, pageY, locationX, locationY }: Toque): void {
      esquina = { x: pageX - locationX, y: pageY - locationY };
    },
    /** One more finger, which may also have come down beside the pad. */
    apoyar(toque: Toque, { width, height }: Zona): void {
      const [x, y] = lugar(toque);
      lineas.delete(toque.identifier);
      if (x !== dentro(x, width) || y !== dentro(y, height)) return;
      const linea: Punto[] = [[x, y]];
      lineas.set(toque.identifier, linea);
      pinceladas.push(linea);
    },
    /** A finger that slides off the pad goes on drawing along its edge. */
    seguir(toque: Toque, { width, height }: Zona): void {
      const [x, y] = lugar(toque);
      lineas.get(toque.identifier)?.push([dentro(x, width), dentro(y, height)]);
    },
    borrar(): void {
      pinceladas = [];
      lineas.clear();
    },
  };
}
