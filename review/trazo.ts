// A drawn signature as text: path data in a frame of fixed size, whatever phone it was drawn on.

export const ANCHO = 1000;
export const ALTO = 300;

const MARGEN = 16;
/** Two taps by accident are no signature. */
const MINIMO_PUNTOS = 3;

export type Punto = readonly [x: number, y: number];
/** One stroke of the finger. */
export type Pincelada = readonly Punto[];

/** The strokes scaled into the frame and centred; null when there is too little of them. */
export function aTrazo(pinceladas: readonly Pincelada[]): string | null {
  const puntos = pinceladas.flat();
  if (puntos.length < MINIMO_PUNTOS) return null;
  const eje = (i: 0 | 1) => {
    const valores = puntos.map((punto) => punto[i]);
    const desde = Math.min(...valores);
    return { desde, largo: Math.max(1, Math.max(...valores) - desde) };
  };
  const x = eje(0);
  const y = eje(1);
  const escala = Math.min((ANCHO - 2 * MARGEN) / x.largo, (ALTO - 2 * MARGEN) / y.largo);
  const izquierda = (ANCHO - x.largo * escala) / 2;
  const arriba = (ALTO - y.largo * escala) / 2;
  return enTexto(pinceladas, ([px, py]) => [
    Math.round(izquierda + (px - x.desde) * escala),
    Math.round(arriba + (py - y.desde) * escala),
  ]);
}

/** Path data of the strokes, each point as `situar` places it. */
export const enTexto = (pinceladas: readonly Pincelada[], situar: (punto: Punto) => Punto): string =>
  pinceladas.map((pincelada) => `M${pincelada.map((punto) => situar(punto).join(' ')).join('L')}`).join('');

/** A tap, the dot of an "i", is a move without a line, which draws nothing: it gets a line too short to be seen. */
export const conPuntos = (trazo: string): string => trazo.replace(/(M[\d.]+ [\d.]+)(?=M|$)/g, '$1h1');

const NUMERO = String.raw`(?:[\s,]*-?\d{1,9}(?:\.\d+)?(?!\d))`;
/** Path data, each command with as many numbers as it takes: phone and sheet break off at anything else. */
const DIBUJABLE = new RegExp(
  `^(?=M)(?:[MLT](?:${NUMERO}{2})+|H${NUMERO}+|V${NUMERO}+|C(?:${NUMERO}{6})+|[SQ](?:${NUMERO}{4})+|Z|\\s)*$`,
  'i',
);
/** Characters. A slow hand needs a tenth. */
const MAXIMO = 100_000;

/** A stored signature as it is drawn; "" when it is no drawing. */
export const dibujoDe = (trazo: string): string =>
  trazo.length <= MAXIMO && DIBUJABLE.test(trazo) ? conPuntos(trazo) : '';
