// Pictures of the faults of the closed-track test and of the tiles that they are offered under.
import { CALLE, BLOQUES as BLOQUES_CALLE } from './calle';
import {
  AMBAR, APAGADA, ARCEN, AZUL, BLANCO, bota, caja, camionArriba, camionLado, casco, CESPED, choque, CIELO, CLARO, cono, cuadrante,
  type Dibujo, disco, faro, flecha, forma, golpe, GRIS, grupo, letrero, linea, mal, medida, moto, motor, motorista, NARANJA, pausa, type Pieza,
  puesto, punta, recta, ROJO, rueda, suelo, tachado, testigo, TINTA, trazo, VERDE, volante, ZONA_ROJA,
} from './piezas';

type Dibujos = Readonly<Record<string, Dibujo>>;

const AMARILLO = '#F2C230';

const franjas = (x: number, y: number, ancho: number, alto: number): Pieza => grupo(
  caja(x, y, ancho, alto, 1, BLANCO),
  ...[0.12, 0.42, 0.72].map((parte) => forma(`M${x + ancho * parte + alto * 0.5} ${y}h${ancho * 0.17}l${-alto * 0.6} ${alto}h${-ancho * 0.17}z`, ROJO)),
  caja(x, y, ancho, alto, 1, 'none', TINTA),
);
const valla = () => grupo(trazo('M6 15v6.5M18 15v6.5'), franjas(2.5, 8.5, 19, 7));
const obstaculo = (y: number) => franjas(4, y, 16, 4);
const muelle = () => grupo(
  caja(2, 1.5, 20, 5.5, 1, APAGADA), caja(2, 6.2, 20, 1.8, 0, AMARILLO),
  trazo('M4 6.4l1.4 1.4M8 6.4l1.4 1.4M12 6.4l1.4 1.4M16 6.4l1.4 1.4M20 6.4l1.4 1.4', TINTA, 1),
);
const cronometro = (sector: string, color: string) => grupo(
  caja(9.4, 0.8, 5.2, 2.6, 0.8, TINTA), trazo('M12 3v2M18.6 5.6l1.4-1.4', TINTA, 2.2),
  disco(12, 13.5, 8.6, BLANCO, TINTA, 2.2),
  forma(`M12 13.5V5.9${sector}z`, color),
  trazo('M12 13.5V7.4', TINTA, 1.8), disco(12, 13.5, 1.5, TINTA),
);
const jalon = (cx: number, cy: number) => disco(cx, cy, 1.7, BLANCO, ROJO, 1.5);
const conoArriba = (cx: number, cy: number) => disco(cx, cy, 1.6, BLANCO, NARANJA, 1.6);
const insignia = (cx: number, cy: number, cifra: string) => grupo(disco(cx, cy, 4.4, ROJO, BLANCO, 1), letrero(cifra, cx, cy + 2.8, 8));
const marcha = (cifra: string, color: string) => grupo(caja(3, 3, 18, 18, 4.5, TINTA), letrero(cifra, 12, 17, 14, color));
const remolque = (patas: string) => grupo(
  caja(1.5, 4, 18, 9, 1.2, CLARO, TINTA), caja(1.5, 13, 18, 1.4, 0, TINTA), disco(5, 15.8, 2.2, TINTA), disco(10, 15.8, 2.2, TINTA), trazo(patas, ROJO),
);
const parada = (y: number) => trazo(`M1.5 ${y}h21`, ROJO, 2.4);
const enFila = (marca: typeof jalon) => grupo(...[4, 12, 20].map((y) => marca(12, y)), flecha(recta(5, 21, 5, 3)), mal(18.6, 12));
const entrada = 'M3 21L14 16 7 11.600 17 7.600' ;
const movimientos = (cifra: string) => grupo(flecha('M3 20.500h11L6 14h9'), insignia(18.5, 5.5, cifra));
void entrada;

export const BLOQUES: Dibujos = {
  cono: () => cono(12, 21, 0, 1.9),
  pie: () => grupo(bota, suelo(ROJO)),
  sale: () => grupo(linea(6), linea(16), flecha('M11 21.5c0-6.500 2.400-10 8.600-11.600' + punta(20.6, 9.5, 72, 4.6), ROJO, 2.6)),
  frena: () => grupo(
    disco(11, 13, 9, GRIS), disco(11, 13, 3.6, CLARO), disco(11, 13, 1.4, TINTA),
    ...[0, 60, 120, 180, 240, 300].map((giro) => puesto(`rotate(${giro} 11 13)`, disco(17.2, 13, 0.9, APAGADA))),
    puesto('rotate(38 17.8 6.8)', caja(14.6, 1.8, 6.4, 10, 2.6, ROJO)),
  ),
  tiempo: () => cronometro('A7.600 7.600 0 0 1 19.200 11.400', NARANJA),
  motor: () => motor,
  caida: CALLE['caida-moto']!,
  equipo: () => casco,
  toca: () => grupo(valla(), golpe(4.5, 5)),
  movimientos: () => grupo(camionLado(1.5, 10.5), flecha(recta(4, 2.800, 20, 2.800, 2.600)), flecha(recta(20, 7.200, 4, 7.200, 2.600), ROJO)),
  final: () => grupo(linea(3.5), linea(20.5), camionArriba(12, 12.400, 14, 1.05)),
  enganche: () => grupo(
    caja(1.500, 3.500, 13.500, 8, 1, CLARO, TINTA), caja(3.200, 12, 1.800, 7, 0, TINTA), caja(11.200, 11.500, 1.600, 2, 0, TINTA),
    caja(9.500, 13.500, 7, 1.600, 0, ROJO),
    forma('M16.600 7h3.200l2.700 4v5.500h-5.900z', AZUL), forma('M17.800 8.400h1.400l1.600 2.600h-3z', CIELO),
    caja(9, 15.500, 13.500, 1.600, 0, TINTA), disco(11.500, 18.500, 2.200, TINTA), disco(19.500, 18.500, 2.200, TINTA),
  ),
  mandos: BLOQUES_CALLE.mandos!,
  impericia: () => grupo(flecha('M12 23c7-3-7-5.500 0-10', ROJO, 2.400), camionArriba(12, 8.600, 0, 0.76)),
};

export const PISTA: Dibujos = {
  'm-a-jalon': () => grupo(suelo(), puesto('rotate(24 13 21)', caja(11.400, 2.600, 3.200, 18.400, 1.2, ROJO), caja(11.400, 6.4, 3.200, 3, 0, BLANCO), caja(11.400, 12.400, 3.200, 3, 0, BLANCO)), golpe(8, 8)),
  'm-c-cono': () => grupo(suelo(), cono(14, 20.600, 22, 1.45), golpe(5, 9)),
  'm-d-cono': () => grupo(obstaculo(2.500), suelo(), cono(14, 20.600, 24, 1.05), golpe(7, 12.500)),
  'm-pies-marcha': () => grupo(bota, suelo(ROJO), flecha('M15 4h7M16.500 7.600h5.500M18 11.200h4')),
  'm-pies-parado': () => grupo(bota, suelo(ROJO), pausa(18.500, 6)),
  'm-pies-reposapies': () => grupo(puesto('translate(0 -2)', bota), trazo('M8 19h10', TINTA, 1.800), trazo('M2 22.500h2M7.600 22.500h2M13.200 22.500h2M18.800 22.500h2', GRIS, 1.8), flecha(recta(20.400, 14, 20.400, 4))),
  'm-b-franja': () => grupo(linea(5), trazo('M15 1.500v21', ROJO, 2.400), motorista(15, 12, 1.1)),
  'm-a-limites': () => grupo(...[[4, 4], [14, 4], [4, 20], [14, 20]].map(([x, y]) => jalon(x!, y!)), flecha(recta(4, 12, 21.500, 12, 4.600), ROJO, 2.600)),
  'm-limites': () => grupo(caja(14, 1.500, 9, 21, 0, CESPED), linea(14), motorista(14, 12, 1.1)),
  'm-a-orden': () => enFila(jalon),
  'm-c-orden': () => enFila(conoArriba),
  'm-d-trayectoria': () => grupo(obstaculo(1.500), motorista(12, 15, 0.95), choque(12, 6.400, 0.9)),
  'm-e-rebasa': () => grupo(motorista(12, 12, 1.15), parada(11)),
  'm-e-pisa': () => grupo(parada(5.500), motorista(12, 13, 1.1)),
  'm-e-antes': () => grupo(parada(2), motorista(9.500, 15.600, 0.8), flecha(medida(18, 5, 18, 13))),
  'm-d-frena': () => grupo(obstaculo(1), motorista(12, 13.600, 0.900), trazo('M10.400 21.500h3.200', ROJO)),
  'm-tiempo': () => cronometro('A7.600 7.600 0 1 1 4.700 11.400', ROJO),
  'm-b-velocidad': () => grupo(linea(4), linea(20), motorista(12, 9.400, 0.95), flecha(punta(12, 19) )),
  'm-e-acelera': () => cuadrante(trazo('M14.800 7.400A9 9 0 0 1 19.200 11.800', VERDE, 3), '6.200 12.400'),
  'm-calado': () => grupo(motor, tachado),
  'm-e-segunda': () => grupo(marcha('2', BLANCO), mal(19.500, 4.500)),
  'm-marcha': () => marcha('3', ROJO),
  'm-arranca-con-marcha': () => grupo(suelo(), puesto('rotate(-14 5.500 20)', moto), flecha('M21 12l1.500-1.500M21.500 15.500h1.500')),
  'm-no-arranca': () => grupo(trazo('M12 12h9M17 12v3.500M20.500 12v3', GRIS, 2.600), disco(7.500, 12, 5.200, AMBAR), disco(6.500, 12, 1.800, BLANCO), mal(18.500, 5)),
  'm-acelera-vacio': () => grupo(cuadrante(trazo(ZONA_ROJA, ROJO, 3), '18.500 12.800'), caja(1.500, 16.800, 7, 6, 1.600, VERDE), letrero('N', 5, 21.700, 5.600)),
  'm-caida': CALLE['caida-moto']!,
  'm-casco': CALLE.casco!,
  'm-alumbrado': () => grupo(faro(VERDE), tachado),
  'm-soporte-sin-recoger': CALLE['soporte-sin-recoger']!,
  'm-soporte': CALLE['soporte-moto']!,

  'c-g-bordillo': CALLE.bordillo!,
  'c-g-fuerza': CALLE['golpea-bordillo']!,
  'c-i-vallas': () => grupo(valla(), golpe(4.500, 5), camionLado(12, 0.800, 0.5)),
  'c-k-muelle': () => grupo(muelle(), camionArriba(12, 16, 180, 0.9), choque(12, 8.600, 0.8)),
  'c-m-lanza': () => grupo(trazo('M5 13h6.500M19 7.500L11.500 13 19 18.500M19 6v14', TINTA, 2.200), disco(3.500, 13, 2, 'none', TINTA, 1.6), choque(5.500, 6.500, 1)),
  'c-elemento': () => grupo(suelo(), cono(14, 20.600, -22, 1.3), golpe(5, 8)),
  'c-g-sale': () => grupo(linea(5), trazo('M17.500 1.500v21', ROJO, 2.400), camionArriba(14.600, 12.400, 14, 0.95)),
  'c-i-sale': () => grupo(trazo('M2 2h14v20H2z', ARCEN, 1.6), camionArriba(9, 13, 0, 0.8), flecha(recta(13, 6.500, 22, 6.500), ROJO, 2.600)),
  'c-k-sale': () => grupo(linea(3), trazo('M15 1.500v21', ROJO, 2.400), camionArriba(14, 10.600, 14, 0.85), letrero('6 m', 9, 22.400, 5.400, TINTA)),
  'c-g-adelante': () => grupo(camionLado(1.500, 10), flecha(recta(5, 4.500, 19.500, 4.500), NARANJA, 2.200)),
  'c-i-cuatro': () => movimientos('4'),
  'c-i-cinco': () => movimientos('5'),
  'c-i-salir': () => grupo(flecha('M3 3.500h11'), insignia(18.500, 18.500, '4')),
  'c-g-oblicuo': () => grupo(linea(4), linea(20), camionArriba(12, 12.400, 12, 1)),
  'c-k-oblicuo': () => grupo(muelle(), trazo('M5 8.500v14M19 8.500v14', GRIS, 1.300), camionArriba(12, 16, 192, 0.8)),
  'c-k-muy-oblicuo': () => grupo(muelle(), trazo('M5 8.500v14M19 8.500v14', GRIS, 1.300), camionArriba(12.500, 15.600, 212, 0.75)),
  'c-k-lejos': () => grupo(muelle(), camionArriba(10, 17.500, 180, 0.6), flecha(medida(18, 9, 18, 14), NARANJA, 1.700)),
  'c-i-separado': () => grupo(bordillo(), camionArriba(8, 12, 0, 0.95), flecha(medida(13, 12, 18, 12, 2), NARANJA, 1.700)),
  'c-m-enganche': () => grupo(BLOQUES.enganche!(), mal(19, 4)),
  'c-m-soportes': () => grupo(remolque('M13.500 14.500v6M17.500 14.500v6'), flecha(medida(21.700, 14, 21.700, 21.500, 2), NARANJA, 1.400)),
  'c-m-luces': () => grupo(
    trazo('M11 17.500v5', TINTA, 3), caja(9, 1.600, 4, 2.600, 0.6, TINTA), disco(11, 10.500, 7.600, TINTA), disco(11, 10.500, 5.700, APAGADA), disco(11, 10.500, 0.950, AMBAR),
    ...[0, 60, 120, 180, 240, 300].map((giro) => puesto(`rotate(${giro} 11 10.500)`, disco(14.500, 10.500, 0.950, AMBAR))), mal(19, 18),
  ),
  'c-m-aire': () => grupo(
    trazo('M5 7c4.500-4.500 9 4.500 13.500 0', ROJO, 2.200), trazo('M5 16c4.500-4.500 9 4.500 13.500 0', AMARILLO, 2.200),
    caja(1.500, 5.200, 3.500, 3.600, 0.8, TINTA), caja(1.500, 14.200, 3.500, 3.600, 0.8, TINTA), caja(18.500, 5.200, 3.500, 3.600, 0.8, ROJO), caja(18.500, 14.200, 3.500, 3.600, 0.8, AMARILLO),
  ),
  'c-m-cadenas': () => grupo(...[2, 9.200, 16.400].map((x, i) => caja(x, 8.600, 6, 6.800, 3, 'none', i === 1 ? ROJO : GRIS, 2.200))),
  'c-m-calzos': () => grupo(forma('M5 21.500l8-6.500h5v6.500z', NARANJA), rueda(12.500, 10, 6.5), suelo(), mal(4, 5)),
  'c-m-calzos-sin-pasar': () => grupo(forma('M2.500 21.500h8L8 16.500z', NARANJA), rueda(16.500, 14.500, 6.5), suelo(), flecha(recta(12, 4, 21, 4)), mal(5.500, 10)),
  'c-m-freno-remolque': () => grupo(remolque('M15.500 14.500v6'), disco(18, 5.500, 4.600, BLANCO, ROJO, 1.800), letrero('P', 18, 8.200, 7.500, ROJO)),
  'c-calado': () => grupo(motor, tachado),
  'c-arranque': () => grupo(camionLado(2.500, 10), flecha('M5 4.500c2-2.500 3.500 2.500 5.500 0s3.500 2.500 5.500 0')),
  'c-acelera-vacio': () => PISTA['m-acelera-vacio']!(),
  'c-freno-puesto': CALLE['freno-mano']!,
  'c-volante-parado': () => grupo(volante(11, 13, 8), flecha('M3.500 6.500c3-4 8-5 12-3.500' + punta(16.600, 3.400, 110, 3)), pausa(19, 18.500)),
  'c-g-detencion': () => grupo(volante(11, 13, 8), pausa(19, 5.500)),
  'c-impericia': BLOQUES.impericia!,
  otra: () => grupo(disco(12, 12, 11, AZUL), forma('M7.200 16.800l.9-3.900 7.700-7.700 3 3-7.700 7.700z', BLANCO), trazo('M14.200 6.800l3 3', AZUL, 1)),
};
function bordillo() {
  return grupo(caja(19, 2, 3, 20, 0, ROJO), ...[4, 10, 16].map((y) => caja(19, y, 3, 3, 0, BLANCO)));
}
