// Pictures of the faults of the road, of driving habits and of the tiles that they are offered under.
import { AMBAR, ARCEN, ASFALTO, AZUL, BLANCO, CESPED, CHAPA, CIELO, CRUCE, GRIS, NARANJA, ROJO, TINTA, VERDE } from './colores';
import { caja, type Dibujo, disco, en, forma, girado, grupo, letrero, trazo } from './formas';
import { acceso, bordillo, carril, cono, cruce, discontinua, linea, semaforo, suelo, triangulo, via } from './lugares';
import { cuadrante, enRojo, faro, gota, motor, ojo, pedales, rayo, retrovisor, tambor, testigo, volante } from './mandos';
import { choque, doble, flecha, golpe, mal, pausa, punta, recta, relojito, tachado } from './marcas';
import { bota, casco, coche, cocheLado, frenazo, moto, rueda } from './vehiculos';

type Dibujos = Record<string, Dibujo>;

export const BLOQUES = {
  senales: () =>
    grupo(
      forma('M7.4 1h9.2L23 7.4v9.2L16.6 23H7.4L1 16.6V7.4z', ROJO),
      forma('M8 2.4h8L21.6 8v8L16 21.6H8L2.4 16V8z', 'none', BLANCO),
      letrero('STOP', 12, 14.3, 6.6),
    ),
  cruces: () =>
    grupo(
      disco(12, 12, 11, AZUL),
      ...[0, 120, 240].map((giro) =>
        girado(giro, 12, 12, trazo(`M18 10A6.3 6.3 0 0 0 12 5.7${punta(11, 5.8, -94, 3)}`, BLANCO)),
      ),
    ),
  velocidad: () => grupo(disco(12, 12, 9.4, BLANCO, ROJO, 3.2), letrero('50', 12, 15.4, 9.5, TINTA)),
  carril: () =>
    grupo(
      forma('M8 1.5h8L23 22.5H1z', ASFALTO),
      trazo('M12 2.6v2M12 8v3.4M12 15.4v5', BLANCO, 1.4),
      coche(16.6, 16.6, AZUL, 0, 1.05),
      flecha(recta(15.4, 10.4, 8.4, 5.8)),
    ),
  adelantar: () =>
    grupo(
      coche(17.4, 14.4, GRIS, 0, 1.15),
      coche(6.4, 17, AZUL, 0, 1.15),
      flecha(`M6.4 9.6V8.400a4.400 4.400 0 0 1 4.400-4.400h8${punta(19.6, 4, 90)}`),
    ),
  peatones: () =>
    grupo(
      caja(1, 1, 22, 22, 3, AZUL),
      forma('M12 2.8l9.4 17.2H2.6z', BLANCO),
      disco(12.3, 8, 1.4, TINTA),
      trazo('M12 11v3.2l-1.8 3.6M12 14.2l1.9 3.600M12 11l-2.200 1.800M12.200 11.200l2.400 1.400', TINTA, 1.4),
      trazo('M5.6 18.600h1.800M16.600 18.600h1.800', TINTA, 1.2),
    ),
  mirar: () => grupo(retrovisor, trazo('M7.6 12l2-2M10.6 12.400l2.600-2.800', NARANJA, 1.4), flecha(recta(5, 20, 18.600, 20))),
  mandos: () => grupo(volante(12, 12, 9), trazo('M3 12a9 9 0 0 1 9-9', NARANJA, 2.8)),
  maniobras: () => grupo(caja(1.5, 1.5, 21, 21, 4, AZUL), letrero('P', 12.3, 17.8, 16.5)),
  peligro: () => grupo(triangulo, trazo('M12 9.6v4.8', TINTA, 2.2), disco(12, 16.8, 1.2, TINTA)),
  antes: () =>
    grupo(
      caja(8.5, 1, 7, 5, 1.8, GRIS),
      caja(5.500, 5.400, 13, 11.500, 3, GRIS),
      caja(3.500, 16, 17, 6.500, 2.400, ARCEN),
      trazo('M16.600 6.400L7 18', ROJO, 2.400),
      caja(4.600, 16.400, 4.600, 4.200, 1, TINTA),
    ),
} satisfies Dibujos;

const FALTAS = {
  stop: BLOQUES.senales,
  ceda: () => forma('M2.4 3.8h19.2L12 20.6z', BLANCO, ROJO, 3.6),
  'semaforo-rojo': () => semaforo(0),
  'semaforo-ambar': () => semaforo(1),
  'entrada-prohibida': () => grupo(disco(12, 12, 11, ROJO), caja(4.6, 9.6, 14.8, 4.8, 0.8, BLANCO)),
  'sentido-obligatorio': () =>
    grupo(disco(12, 12, 11, AZUL), trazo(`M8.4 18.4V12a2.8 2.8 0 0 1 2.800-2.800h5.400${punta(17.8, 9.2, 90, 4.6)}`, BLANCO, 2.6)),
  'otra-senal': () => grupo(caja(10.8, 14, 2.4, 9, 0.6, GRIS), disco(12, 8.8, 6.4, BLANCO, ROJO, 3)),
  agente: () =>
    grupo(
      trazo('M15.4 15.6L19.4 10', AZUL, 4),
      caja(17, 2.500, 5.600, 6.800, 2, BLANCO, TINTA, 1),
      trazo('M18.900 3v2.600M20.700 3v2.600', TINTA, 0.8),
      forma('M2.5 23v-4.6a5.4 5.4 0 0 1 5.4-5.4h4.6a5.4 5.4 0 0 1 5.4 5.4V23z', AZUL),
      forma('M5.6 23v-9.4l2.6-.8 2 2.2 2-2.2 2.6.8V23z', '#C9E33A'),
      caja(5.6, 18, 9.2, 1.8, 0, CHAPA),
      disco(10.2, 8.6, 3.4, '#E8B48C'),
      forma('M5.4 5.6c0-2.6 2-4.4 4.8-4.4S15 3 15 5.6l-.6 1.4H6z', AZUL),
      trazo('M6.2 7.2h8', TINTA, 1.5),
      disco(10.2, 4.2, 1.1, AMBAR),
    ),

  'no-cede-paso': () =>
    grupo(cruce, coche(12, 18, AZUL, 0, 1.05), coche(18, 11, GRIS, -90, 1.05), forma('M1.4 17.2h6.4l-3.2 5.400z', BLANCO, ROJO, 1.6)),
  glorieta: () =>
    grupo(
      disco(12, 12, 11, CRUCE),
      disco(12, 12, 4, CESPED),
      flecha(`M17 5.800A8 8 0 0 0 5.800 7${punta(5, 8, -140, 3.2)}`),
      coche(18.6, 13.6, AZUL, -6, 0.95),
    ),
  'posicion-interseccion': () =>
    grupo(cruce, coche(14, 18.4, AZUL, 0, 0.95), flecha(`M14 12.4c0-2-1-3-3-3H4${punta(3, 9.4, -90)}`, ROJO)),
  'velocidad-interseccion': () => grupo(cruce, coche(12, 8.6, AZUL, 0, 1.25), flecha('M8.8 16.6v3.6M12 16.600v6M15.200 16.600v3.600', NARANJA, 1.700)),
  'detencion-subita': () => grupo(cruce, frenazo(12, 8.6, 1.25)),
  'posicion-entrada': () => grupo(via(1.5, 21), trazo('M3.5 14h17', BLANCO, 2.4), coche(12, 9.6, AZUL, 0, 1.3)),
  reanudacion: () => grupo(semaforo(2, 2), relojito(18, 17.6)),

  'velocidad-excesiva': () => enRojo,
  'velocidad-inadecuada': () => grupo(triangulo, trazo('M11 17.6c0-2.4 3-2.6 3-4.6s-3-1.600-3-3.800', TINTA, 2.2)),
  'velocidad-lenta': () =>
    grupo(
      trazo('M17.6 14.6c1.4-.2 2-1 2.4-2.4', '#6BB57F', 3.4),
      disco(20.4, 10.8, 2.4, '#6BB57F'),
      caja(4, 15, 4.4, 5, 1.6, '#6BB57F'),
      caja(13, 15, 4.4, 5, 1.6, '#6BB57F'),
      forma('M1.6 16.4a9.2 9.2 0 0 1 18.2 0c0 .6-.4 1-1 1H2.600c-.6 0-1-.4-1-1z', '#3E9B5F'),
      trazo('M7.4 12.4l3.3-2.6 3.3 2.6-1.2 3.2H8.6z', '#2A6E42', 1.5),
      disco(21, 10.2, 0.6, TINTA),
    ),
  'detencion-innecesaria': () => grupo(coche(8.4, 12, AZUL, 0, 1.9), pausa(18.4, 6)),
  'distancia-frontal': () => grupo(coche(8.5, 6.200, GRIS, 0, 1.15), coche(8.5, 17.4, AZUL, 0, 1.15), flecha(doble(17.500, 7, 17.500, 16.600), ROJO)),

  'carril-inadecuado': () => grupo(carril(12), coche(6, 15.4, AZUL, 0, 1.25), flecha(`M6 8.200c0-2.800 1.400-4.200 4.200-4.200H18${punta(19, 4, 90)}`)),
  'cambio-carril-obstaculiza': () => grupo(carril(12), coche(17.4, 16.8, GRIS, 0, 1.15), coche(11.4, 7, AZUL, 40, 1.15), choque(16.6, 11, 0.85)),
  'cambio-carril-brusco': () =>
    grupo(
      carril(12),
      trazo('M4.4 22c0-4 .6-6 3.400-8M8.600 22c0-2.600.6-4 2.400-5.400', TINTA, 1.6),
      coche(12.8, 11, AZUL, 50, 1.25),
      flecha('M13.600 3.400l1.400 1.600M18.200 3l.2 2M22 5.600l-1.400 1.200'),
    ),
  arcen: () =>
    grupo(
      caja(1, 1.5, 12, 21, 1.5, ASFALTO),
      caja(13, 1.5, 10, 21, 1.5, '#C9D2D8'),
      trazo('M4 3v4M4 10.600v4M4 18v3', BLANCO, 1.2),
      trazo('M12.800 2.500v19', BLANCO, 1.600),
      coche(18.2, 12, AZUL, 0, 1.3),
    ),
  'carril-reservado': () => grupo(via(), letrero('BUS', 12, 8.8, 7.6), coche(12, 16.2, AZUL, 0, 1.15)),
  'carril-no-autorizado': () =>
    grupo(caja(1.5, 1.5, 21, 21, 3, AZUL), trazo(recta(7.4, 18.6, 7.4, 5.6) + recta(16.6, 18.6, 16.6, 5.6), BLANCO, 2.4), mal(16.6, 15, 1.2)),
  'carril-fluidez': () => grupo(coche(6.4, 12, AZUL, 0, 1.6), cono(17.6, 10.8, 0, 0.9), cono(17.6, 22, 0, 0.9)),
  'linea-continua': () => grupo(linea(12), coche(12, 12, AZUL, 24, 1.6)),
  'marca-vial': () => grupo(via(1.5, 21), trazo(`M9 20V5.4${punta(9, 4.4, 0, 4.4)}M9 16c0-2 1-3 3-3h4.6${punta(18.4, 13, 90, 4.4)}`, BLANCO, 2.4)),
  'invade-contrario': () => grupo(carril(17.5), coche(8.5, 5.8, GRIS, 180, 1.15), coche(8.5, 18.2, AZUL, 0, 1.15), choque(8.5, 12, 1)),

  adelantamiento: BLOQUES.adelantar,
  'hueco-adelantamiento': () =>
    grupo(carril(12), coche(17.6, 17, AZUL, 0, 1.1), coche(6.4, 14.4, GRIS, 0, 1.1), flecha(`M6.4 7.600c0-2 1-3 3-3h1${punta(11.400, 4.600, 90)}`), mal(18, 6)),
  'indicar-adelantamiento': () =>
    grupo(carril(12), coche(15.6, 6.6, AZUL, 0, 1.15), flecha('M20.4 3.4l1.800-1M20.800 6.600h1.800M20.400 9.800l1.800 1'), coche(6.6, 17.4, GRIS, 0, 1.15)),
  'no-facilita-paso': () =>
    grupo(acceso, coche(6.6, 16.6, AZUL), coche(17.6, 17, GRIS), flecha(`M17.600 10.600c0-2.600-1.600-4-4.200-4H11${punta(10.400, 6.600, -90, 3)}`), mal(5.4, 5)),

  'paso-peatones': () =>
    grupo(via(1.5, 21), ...[3, 7, 11, 15, 19].map((x) => caja(x, 3.2, 2, 7.4, 0.4, BLANCO)), coche(12, 17, AZUL, 0, 1.05)),
  'separacion-lateral': () =>
    grupo(
      coche(5.8, 12, AZUL, 0, 1.6),
      flecha(doble(11.6, 4.4, 16, 4.4, 1.8), ROJO, 1.6),
      caja(18, 13, 2, 9.6, 1, TINTA),
      trazo('M14.800 12h8.400', TINTA, 1.6),
      trazo('M17 13.500l-.6 5M21 13.500l.6 5', NARANJA),
      forma('M16.200 8.200a2 2 0 0 1 2-1.800h1.600a2 2 0 0 1 2 1.800l.6 6h-6.800z', NARANJA),
      disco(19, 3.6, 2, NARANJA),
    ),

  'no-observa': () => grupo(ojo, tachado),
  'no-senaliza': () => grupo(forma('M1.5 12l7-6.4v3.6h2.6v5.6H8.5v3.6z', VERDE), forma('M22.5 12l-7-6.4v3.6h-2.6v5.6h2.6v3.6z', VERDE)),
  luces: () => faro(AZUL),
  claxon: () => grupo(disco(4.6, 12, 3, TINTA), forma('M5 10.6c4 0 7-1.4 9-5.6v14c-2-4.2-5-5.6-9-5.6z', TINTA), flecha('M17 9a5 5 0 0 1 0 6M19.800 6.400a9 9 0 0 1 0 11.200')),
  limpiaparabrisas: () =>
    grupo(forma('M1.8 21L4.4 9.6c4.8-2 10.400-2 15.200 0L22.200 21z', CIELO), trazo('M10 20.6L16 11.6', TINTA, 2.4), gota(5, 4.4), gota(12, 3.4), gota(19, 4.4)),

  'cala-motor': () => motor,
  'confusion-pedal': () => grupo(pedales(TINTA, ROJO, TINTA), flecha(`M12 17.200c.4 6 7.400 6 7.400 2.600${punta(19.4, 18.800, 0, 3)}`)),
  'frenada-brusca': () => frenazo(12, 8, 1.5),
  'arranque-brusco': () => grupo(suelo(GRIS), girado(-14, 7, 18, cocheLado), flecha('M1.500 8.400h2.500M1.500 12h1.500')),
  'suelta-volante': () => grupo(volante(12, 15.2, 6.6), flecha(recta(6, 8, 3, 3.200) + recta(18, 8, 21, 3.200))),
  'marcha-atras-exceso': () => grupo(linea(7.6), coche(7.6, 8.4, AZUL, 0, 1.5), flecha(recta(17.6, 2.4, 17.6, 21, 4.6), ROJO, 2.6)),
  'freno-mano': () => testigo(letrero('P', 12, 15.2, 9, ROJO), ROJO),
  'marcha-descenso': () => grupo(triangulo, forma('M6.400 18.200v-3.800L17 18.200z', TINTA), letrero('%', 12.2, 13.4, 5, TINTA)),
  'freno-auxiliar': () => tambor,
  'freno-electrico-activo': () => grupo(caja(1, 6, 22, 12, 6, ROJO), disco(17, 12, 4.4, BLANCO), en(0.2, 4, 0, 0.67, rayo(BLANCO))),
  'puerta-abierta': () => grupo(coche(15, 12, AZUL, 0, 2.1), trazo('M9 10L2.6 14', ROJO, 2.8)),

  'incorporacion-obstaculiza': () => grupo(acceso, coche(6.600, 17, GRIS), coche(12.400, 8.400, AZUL, -48), choque(7, 10.400, 0.85)),
  'incorporacion-insegura': () => grupo(acceso, coche(17.2, 12.4, AZUL, -14), relojito(6, 6.4)),
  'cambio-sentido': () => grupo(via(), discontinua(12), flecha(`M16.8 20V9.6a4.800 4.800 0 0 0-9.600 0v7${punta(7.2, 18.4, 180, 4.6)}`, NARANJA, 2.6)),
  estacionamiento: () => grupo(via(1.5, 21), trazo('M4 20.5V4M12 20.5V4M20 20.500V4M4 4h16', BLANCO, 1.4), coche(11, 13.6, AZUL, 30, 1.2)),
  'soporte-moto': () => grupo(suelo(), girado(-18, 5.5, 20, moto), flecha(`M6.600 4.600c3.600-2.200 8-2.200 11.800 0${punta(19.4, 5.4, 128, 3)}`)),
  calzos: () => grupo(rueda(9.4, 12.4, 8.4), forma('M14.500 21.500h8.500l-5-7z', NARANJA), suelo(), mal(19, 5)),

  accidente: () => grupo(coche(12, 5.2, GRIS, 90, 1.7), coche(12, 17.6, AZUL, 0, 1.3), choque(12, 10.8, 1)),
  bordillo: () => grupo(bordillo(12, 15, 10), rueda(17, 10.2), trazo('M2 21.5h10', TINTA, 1.8), flecha(recta(6, 19.5, 6, 10), ROJO)),
  'golpea-bordillo': () => grupo(bordillo(14, 15, 8), rueda(8.6, 16), trazo('M2 21.5h12', TINTA, 1.8), golpe(13.4, 9.6, ROJO)),
  'maniobra-evasiva': () => grupo(carril(12), coche(17, 6.4, AZUL, 0, 1.15), coche(14.2, 17.4, GRIS, -24, 1.15), flecha(`M9.800 12.400C7.400 10.600 6 8 6 4.600${punta(6, 3.4)}`)),
  'perdida-dominio': () =>
    grupo(
      flecha('M8.2 22.4c-3-2.400 1.400-3.800-1-7M14.400 22.400c-3-2.400 1.400-3.800-1-6.400'),
      en(12, 8, 24, 1.5, caja(-2.75, -4.5, 5.5, 9, 1.8, NARANJA), caja(-1.75, -2.8, 3.5, 2.2, 0.6, BLANCO)),
    ),
  'intervencion-profesor': () =>
    grupo(
      suelo(GRIS),
      trazo('M2.500 21l3-8M12 21l2.500-4', GRIS, 2.2),
      trazo('M3 8l5.500 6.500', GRIS, 4.4),
      trazo('M12.5 13l5.500 6.500', ROJO, 4.4),
      flecha(recta(22, 3.500, 17.600, 11.800, 4.4), NARANJA, 2.6),
    ),
  'no-sigue-indicaciones': () =>
    grupo(
      forma('M4 1h16a2.6 2.6 0 0 1 2.600 2.600v6.200a2.600 2.600 0 0 1-2.600 2.600H9L4.600 15.600v-3.200H4a2.600 2.600 0 0 1-2.600-2.600V3.600A2.600 2.600 0 0 1 4 1z', AZUL),
      trazo(recta(6.4, 6.7, 17.2, 6.7), BLANCO, 2.2),
      flecha(`M20 22.500v-1.600c0-1.600-1-2.600-2.600-2.600H10${punta(9, 18.3, -90)}`, ROJO, 2.2),
    ),
  'pies-suelo': () => grupo(bota, suelo(ROJO), flecha(doble(20.4, 3, 20.4, 13))),
  'caida-moto': () => grupo(suelo(), en(12, 12, 160, 0.9, en(-12, -12, 0, 1, moto)), choque(5, 6, 1)),

  comprobaciones: () =>
    grupo(
      caja(3.5, 2.6, 17, 20, 2.8, AZUL),
      caja(5.6, 5.2, 12.8, 15.2, 1.2, BLANCO),
      caja(8, 1, 8, 4, 1.4, TINTA),
      trazo('M7.4 9.2l1.2 1.2 2-2.4M7.4 13.6l1.2 1.2 2-2.4', VERDE, 1.5),
      trazo('M7.7 16.8l2.4 2.4M10.100 16.800l-2.400 2.400', ROJO, 1.5),
      trazo('M13 9.4h3.4M13 13.8h3.4M13 18h3.4', GRIS, 1.6),
    ),
  'comprobaciones-especificas': () => testigo(trazo('M12 8.4v4.2M12 15.6h.01', AMBAR, 2.4), AMBAR),
  postura: () =>
    grupo(
      trazo('M4.6 5.6L6.6 18.4h8', GRIS, 4),
      disco(13.2, 4.6, 2.8, TINTA),
      trazo('M12.6 9.6L10.4 15.4h5.8l2 5.4', TINTA, 3.2),
      trazo('M13 10.4l5.4 1.4M17.4 8.4l2.4 7', TINTA, 1.9),
      flecha(recta(10.4, 9.6, 4, 9.6)),
    ),
  'espejos-sin-regular': () =>
    grupo(
      forma('M1 10.500v10l6.500-3v-3z', TINTA),
      forma('M8.500 6h10a3.500 3.500 0 0 1 3.500 4l-.8 5a3.500 3.500 0 0 1-3.500 3H9a3.500 3.500 0 0 1-3.500-3.500V9a3 3 0 0 1 3-3z', TINTA),
      forma('M9.300 8.300h8.700c1 0 1.700.8 1.500 1.800l-.6 4a1.800 1.800 0 0 1-1.800 1.600H9.600a1.800 1.800 0 0 1-1.800-1.800V9.800c0-.8.7-1.500 1.500-1.500z', CIELO),
      flecha(`M8.500 3.600c3.200-1.600 6.500-1.600 9.500-.2${punta(18.6, 3.800, 118, 2.6)}M18.500 20.800c-3.200 1.600-6.500 1.600-9.500.2${punta(8.4, 20.600, -62, 2.6)}`, NARANJA, 1.7),
    ),
  cinturon: () =>
    grupo(
      caja(5, 1, 14, 21.5, 4.5, GRIS),
      disco(12, 5.8, 3.2, ROJO),
      forma('M5.6 22.500v-6.500a5.400 5.400 0 0 1 5.400-5.400h2a5.400 5.400 0 0 1 5.400 5.400v6.500z', ROJO),
      trazo('M16 11.4L8 20', BLANCO, 2.4),
      caja(5.6, 18, 4.2, 4, 0.9, TINTA),
    ),
  casco: () => grupo(trazo('M8 16l1.600 6M14.600 16l-2.200 6', ROJO, 2.2), en(0, -3, 0, 1, casco)),
  'equipo-proteccion': () =>
    grupo(
      forma('M8.4 2h7.2l4 2.6 3.2 10-4 1.400-1.300-3.600V22.500h-11V12.400L5.200 16l-4-1.400 3.200-10z', TINTA),
      trazo('M7.400 15h9.200M2.600 12.400l3 1M21.400 12.400l-3 1', NARANJA),
      trazo('M12 3.4v18', GRIS, 1.2),
    ),
  'soporte-sin-recoger': () => grupo(moto, trazo('M11.6 16.600L8.600 21.500', ROJO, 2.6), flecha('M1.600 5h4M1.600 8.200h2')),
  tacografo: () =>
    grupo(
      caja(1.2, 4.5, 21.6, 15, 2.6, TINTA),
      caja(3.6, 7, 10.4, 4.6, 0.8, '#A8DDB4'),
      disco(16.8, 9.3, 1.4, GRIS),
      disco(20.2, 9.3, 1.4, GRIS),
      trazo('M4.400 15.600h6M13.600 15.600h6', GRIS, 1.6),
    ),
} satisfies Dibujos;

const HABITOS = {
  'h-espejos': () => grupo(en(0, 1.5, 0, 1, retrovisor), tachado),
  'h-angulo-muerto': () => grupo(forma('M15 8L1.500 13v9.500H12z', '#F7C491'), carril(12), coche(17, 6.4, AZUL, 0, 1.15), coche(6.2, 17.6, GRIS, 0, 1.05)),
  'h-entorno': () => grupo(en(3.6, 3.6, 0, 0.7, ojo), flecha('M4.600 5.600a10 10 0 0 1 14.800 0M4.600 18.400a10 10 0 0 0 14.800 0')),
  'h-senaliza-tarde': () => grupo(coche(8.2, 11.4, AZUL, 24, 1.5), flecha('M15.800 3.200l1.600-1.200M17.400 6.400h2.200M16.400 9.600l1.800 1'), relojito(18, 18)),
  'h-no-extingue': () => grupo(forma('M18.500 12l-6.500-6v3.400H6.500v5.200H12V18z', VERDE), flecha(`M4.600 5.200A10 10 0 1 1 3.200 16.900${punta(3.2, 16.9, -29, 3.2)}`)),
  'h-derecha': () => grupo(via(1.5, 21), discontinua(9), trazo('M20.600 3v18', BLANCO, 1.4), trazo('M20.600 6v12', ROJO, 2.4), coche(17, 12, AZUL, 0, 1.15)),
  'h-eje': () => grupo(via(1.5, 21), discontinua(11), trazo('M20.600 3v18', BLANCO, 1.4), trazo('M11 6v12', ROJO, 2.4), coche(14.6, 12, AZUL, 0, 1.15)),
  'h-distancia': FALTAS['distancia-frontal'],
  'h-volante': () =>
    grupo(
      volante(12, 12.8, 8.8),
      trazo('M4.500 22.500L10 5.500M19.500 22.500L14 5.500', NARANJA, 2.8),
      disco(10, 4.600, 2.600, NARANJA),
      disco(14, 4.600, 2.600, NARANJA),
    ),
  'h-rapido': FALTAS['velocidad-excesiva'],
  'h-lento': FALTAS['velocidad-lenta'],
  'h-no-modera': FALTAS['velocidad-interseccion'],
  'h-marchas': () =>
    grupo(
      caja(2, 2, 20, 20, 5, GRIS),
      trazo('M6.500 6.500v11M12 6.500v11M17.500 6.500v11M6.500 12h11', BLANCO, 2.2),
      trazo('M12 12L17.500 17.500', TINTA, 2.6),
      disco(17.5, 17.5, 3.6, ROJO),
    ),
  'h-frenada': FALTAS['frenada-brusca'],
  'h-acelerador': () => grupo(pedales(TINTA, TINTA, NARANJA), flecha('M16.600 19.400l-.8 1.800M19.400 19.800v2.200M22.200 19.400l.4 1.800', NARANJA, 1.7)),
  'h-embrague': () => pedales(NARANJA, TINTA, TINTA),
  'h-eficiente': () => grupo(forma('M3 20.5C1.500 10 8 3.500 21.500 3c.5 12.500-5.500 19-16 17z', VERDE), trazo('M2.500 22L14 10', BLANCO, 1.6), mal(18.4, 18.4, 1.1)),
  'h-dudas': () => grupo(coche(12, 17.6, AZUL, 0, 1.1), letrero('?', 12, 10, 10, TINTA), flecha(`M8 14.500C5 13.500 4 10.500 4 6${punta(4, 4.8)}M16 14.500C19 13.500 20 10.500 20 6${punta(20, 4.8)}`)),
} satisfies Dibujos;

export const CALLE: Dibujos = { ...FALTAS, ...HABITOS };
export const PRUEBA = Object.fromEntries([35,60,90,110,135,160,180,200,235,270,-45].map((g)=>[`r${g}`, () => grupo(suelo(), en(12,12,g,.85,en(-12,-12.6,0,1,moto)))]));
void cuadrante;
