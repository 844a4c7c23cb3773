/** The brand's reference values. Screens take their colours and sizes from `tokens.ts`. */

export const PALETA = {
  niebla: '#C0C8CE',
  acero: '#AEBFC9',
  azul: '#2585B4',
  petroleo: '#075777',
  noche: '#002230',
} as const;

export const INTERFAZ = {
  fondo: '#F5F7F8',
  superficie: '#FFFFFF',
  superficieSuave: '#EFF1F3',
  borde: '#E0E4E6',
  texto: '#002230',
  textoSecundario: '#7E929F',
  primario: '#2585B4',
  primarioOscuro: '#075777',
} as const;

/** Stops of the brand gradient: position from 0 to 1, colour. */
export const DEGRADADO = [
  [0, PALETA.niebla],
  [0.3, PALETA.acero],
  [0.5, PALETA.azul],
  [0.72, PALETA.petroleo],
  [1, PALETA.noche],
] as const;

export const TIPOGRAFIA = {
  familia: 'Urbanist',
  pesos: [400, 500, 600, 800],
  h1: 32,
  h2: 24,
  h3: 20,
  cuerpo: 16,
  etiqueta: 14,
  pie: 12.5,
  cifra: 36,
} as const;

export const FORMA = {
  espacios: [4, 8, 12, 16, 24, 32, 40, 48, 64],
  margenLateral: 24,
  separacionTarjetas: 16,
  seccion: 32,
  radioTarjeta: 24,
  radioCampo: 16,
  altoControl: 54,
  areaTactil: 44,
  paddingTarjeta: 20,
  sombraTarjeta: '0 2px 10px rgba(0, 34, 48, 0.04)',
} as const;

export const CRISTAL = {
  fondo: 'rgba(255, 255, 255, 0.55)',
  desenfoque: 20,
  borde: 'rgba(255, 255, 255, 0.7)',
  sombra: '0 8px 24px rgba(37, 133, 180, 0.12)',
} as const;

export const CLAIMS = {
  principal: 'El control de cada práctica, en un solo lugar.',
  largo: 'Cada práctica genera información. Cada error enseña algo. Cada recorrido cuenta.',
  progreso: 'El progreso empieza en cada recorrido.',
  en: 'Driving progress.',
  enLargo: 'Technology for better driving.',
} as const;

/** The logo mark, a steering wheel that is a pin on the map. The pictures in `assets/` are drawn from it. */
export const ISOTIPO = {
  viewBox: '0 0 450 498',
  d: 'M75.7 393.4A225 225 0 1 1 374.3 393.4L278.9 477.9A81.2 81.2 0 0 1 171.1 477.9ZM63.3 192A165 165 0 0 1 386.7 192A20 20 0 0 1 367.1 216L305.4 216A40 40 0 0 1 274.5 201.4A64 64 0 0 0 175.5 201.4A40 40 0 0 1 144.6 216L82.9 216A20 20 0 0 1 63.3 192ZM93.2 272L164 272A18 18 0 0 1 182 288.9L186.3 359.5A18 18 0 0 1 161.3 377.2A165 165 0 0 1 77 298A18 18 0 0 1 93.2 272ZM263.7 359.5L268 288.9A18 18 0 0 1 286 272L356.8 272A18 18 0 0 1 373 298A165 165 0 0 1 288.7 377.2A18 18 0 0 1 263.7 359.5Z',
} as const;

/** The word mark, an outline for each letter. Both marks are filled by the even-odd rule. */
export const LOGOTIPO = {
  viewBox: '0 0 1721 314',
  d: [
    'M21.7 90L36.9 90A20 20 0 0 1 55.7 103.3L97.3 220.1A6 6 0 0 0 108.7 220.1L150.3 103.3A20 20 0 0 1 169.1 90L184.3 90A20 20 0 0 1 203 116.9L135.8 298.3A24 24 0 0 1 113.3 314L92.7 314A24 24 0 0 1 70.2 298.3L3 116.9A20 20 0 0 1 21.7 90Z',
    'M419.2 295.5A112 112 0 1 1 469.3 209A16 16 0 0 1 453.3 224L314.2 224A5 5 0 0 0 310 231.6A56 56 0 0 0 386.1 250.1A20 20 0 0 1 410.2 252.9L422.1 264.4A20 20 0 0 1 419.2 295.5ZM308.4 175.1A56 56 0 0 1 406.6 175.1A6 6 0 0 1 401.4 184L313.6 184A6 6 0 0 1 308.4 175.1Z',
    'M548 0L564 0A20 20 0 0 1 584 20L584 294A20 20 0 0 1 564 314L548 314A20 20 0 0 1 528 294L528 20A20 20 0 0 1 548 0Z',
    'M646.8 294L646.8 182A92 92 0 0 1 802.8 115.9A92 92 0 0 1 958.8 182L958.8 294A20 20 0 0 1 938.8 314L922.8 314A20 20 0 0 1 902.8 294L902.8 182A36 36 0 0 0 830.8 182L830.8 294A20 20 0 0 1 810.8 314L794.8 314A20 20 0 0 1 774.8 294L774.8 182A36 36 0 0 0 702.8 182L702.8 294A20 20 0 0 1 682.8 314L666.8 314A20 20 0 0 1 646.8 294Z',
    'M1017.3 202A112 112 0 1 1 1241.3 202A112 112 0 1 1 1017.3 202ZM1073.3 202A56 56 0 1 1 1185.3 202A56 56 0 1 1 1073.3 202Z',
    'M1302 294L1302 182A92 92 0 0 1 1442.5 103.9A20 20 0 0 1 1445.4 135.7L1430.7 148.9A16 16 0 0 1 1412 150.8A36 36 0 0 0 1358 182L1358 294A20 20 0 0 1 1338 314L1322 314A20 20 0 0 1 1302 294Z',
    'M1665 299A112 112 0 1 1 1721 202L1721 294A20 20 0 0 1 1701 314L1685 314A20 20 0 0 1 1665 294L1665 299ZM1553 202A56 56 0 1 1 1665 202A56 56 0 1 1 1553 202Z',
  ],
} as const;
