// Roads, the closed track and what stands on them.
import { AMARILLO, AMBAR, APAGADA, ARCEN, ASFALTO, BLANCO, CRUCE, NARANJA, ROJO, TINTA, VERDE } from './colores';
import { caja, disco, en, forma, grupo, type Pieza, trazo } from './formas';

export const cruce = forma('M7.5 1h9v6.5H23v9h-6.5V23h-9v-6.5H1v-9h6.5z', CRUCE);
export const via = (x = 3, ancho = 18): Pieza => caja(x, 1.5, ancho, 21, 1.5, ASFALTO);
export const discontinua = (x: number): Pieza => trazo(`M${x} 2.5v3m0 3v3m0 3v3m0 3v1.5`, BLANCO, 1.2);
export const carril = (x: number): Pieza => trazo(`M${x} 1.5v4m0 4.5v4m0 4.5v4`, ARCEN);
export const linea = (x: number, arriba = 1.5, abajo = 22.5): Pieza => trazo(`M${x} ${arriba}V${abajo}`, ARCEN, 2.2);
export const suelo = (color?: string): Pieza => trazo('M2 21.5h20', color);

/** A road that another joins from the right. */
export const acceso = grupo(
  forma(
    'M3 1.5h9a1.5 1.5 0 0 1 1.5 1.5v3c5.5 1 9.5 5 9.5 11v4a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 21V3A1.5 1.5 0 0 1 3 1.5z',
    ASFALTO,
  ),
  trazo('M12.4 14v7.5', BLANCO, 1.4),
);

export const bordillo = (x: number, y: number, ancho: number): Pieza => {
  const franja = 2.5;
  const franjas = Array.from({ length: Math.ceil(ancho / franja) }, (_, i) =>
    caja(x + i * franja, y, Math.min(franja, ancho - i * franja), 21.5 - y, 0, i % 2 ? BLANCO : ROJO),
  );
  return grupo(...franjas, caja(x, y, ancho, 21.5 - y, 0, 'none', TINTA, 0.8));
};

/** A bar with slanted stripes. */
const franjas = (x: number, y: number, ancho: number, alto: number): Pieza =>
  grupo(
    caja(x, y, ancho, alto, 1, BLANCO),
    ...[0.28, 0.56, 0.84].map((parte) => {
      const centro = x + ancho * parte;
      return forma(`M${centro} ${y}h${ancho * 0.15}l${-alto * 0.6} ${alto}h${-ancho * 0.15}z`, ROJO);
    }),
    caja(x, y, ancho, alto, 1, 'none', TINTA),
  );

export const valla = grupo(trazo('M6 15v6.5M18 15v6.5'), franjas(2.5, 8.5, 19, 7));
export const obstaculo = (y: number): Pieza => franjas(4, y, 16, 4);

export const cono = (x: number, y: number, giro: number, escala: number): Pieza =>
  en(
    [x, y, giro, escala],
    forma('M-5-.8L-1.7-10h3.4L5-.8z', NARANJA),
    forma('M0-.8V-10h1.7L5-.8z', '#D9701A'),
    forma('M-3-6.4h6l.8 2.2h-7.6z', BLANCO),
    caja(-6, -1.2, 12, 2.2, 0.8, TINTA),
  );

/** A slalom pole, from above. */
export const jalon = (x: number, y: number): Pieza => disco(x, y, 1.9, BLANCO, ROJO, 1.7);

/** A loading dock along the top. */
export const muelle = grupo(
  caja(2, 1.5, 20, 5.5, 1, APAGADA),
  caja(2, 6.2, 20, 1.8, 0, AMARILLO),
  trazo('M4 6.4l1.4 1.4m2.6-1.4l1.4 1.4m2.6-1.4l1.4 1.4m2.6-1.4l1.4 1.4m2.6-1.4l1.4 1.4', TINTA, 1),
);

const LAMPARAS = [ROJO, AMBAR, VERDE];

export const semaforo = (encendida: number, x = 7): Pieza =>
  grupo(
    caja(x, 1.5, 10, 21, 3, TINTA),
    ...LAMPARAS.map((color, i) =>
      disco(x + 5, 6 + i * 6, 2.5, i === encendida ? color : APAGADA, i === encendida ? `${color}59` : undefined, 2),
    ),
  );

export const triangulo = grupo(forma('M12 2l11 19H1z', ROJO), forma('M12 5.8L19.6 19H4.4z', BLANCO));
