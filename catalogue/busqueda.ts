// Finds a fault by the words that a teacher would use for it. All phrases here are in search form: small letters without
// accents. It brings the criteria's texts along: imported where it is first used.
import { type Gravedad } from '@/core/registros';
import { normalizar } from '@/ui/texto/nombres';
import { criterioDe } from './criterios';
import { type GrupoVehiculo } from './permisos';
import { type TipoFalta } from './tipos';
import { CONCEPTOS_VOZ, lista, REGLAS_VOZ } from './vocabulario';

/** Words that mean one thing together, and what is searched besides them. The first that fits is taken. */
export const FRASES_SINONIMAS: readonly (readonly [frase: string, ...textos: string[]])[] = [
  ['media vuelta', 'cambio de sentido'],
  ['cambio de sentido'],
  ['dar la vuelta', 'cambio de sentido'],
  ['distancia de seguridad', 'proximo al vehiculo de delante', 'separacion'],
  ['limite de velocidad', 'velocidad maxima', 'velocidad establecida', 'velocidad minima'],
  ['velocidad maxima', 'velocidad establecida'],
  ['ceda el paso', 'ceda', 'cede el paso', 'prioridad'],
  ['paso de cebra', 'paso de peatones', 'peaton'],
  ['carril de aceleracion', 'incorpora', 'aceleracion'],
];

/** Words, and what is searched for any of them. */
export const GRUPOS_SINONIMOS: readonly Readonly<{ claves: readonly string[]; textos: readonly string[] }>[] = [
  { claves: ['rotonda', 'rotondas', 'glorieta', 'glorietas'], textos: ['glorieta'] },
  { claves: ['aparcar', 'aparcamiento', 'aparca', 'aparcando'], textos: ['estaciona'] },
  { claves: ['cebra'], textos: ['peaton'] },
  {
    claves: ['autovia', 'autovias', 'autopista', 'autopistas'],
    textos: [
      'incorporacion a la circulacion',
      'se incorpora',
      'incorporacion a otros',
      'deceleracion',
      'carril derecho',
      'cambio de carril',
      'velocidad maxima',
      'anormalmente reducida',
      'adelanta',
      'circula por el arcen',
    ],
  },
  { claves: ['limite', 'limites'], textos: ['velocidad maxima', 'velocidad establecida', 'velocidad minima'] },
  { claves: ['adelantar', 'adelantamiento', 'adelantamientos'], textos: ['adelanta'] },
  {
    claves: ['incorporacion', 'incorporaciones', 'incorporar', 'incorporarse', 'incorporandose'],
    textos: ['incorpora', 'aceleracion'],
  },
  { claves: ['carril', 'carriles'], textos: ['carril', 'desplazamientos laterales'] },
  { claves: ['stop'], textos: ['stop', 'linea de detencion'] },
  {
    claves: ['ceda', 'ceder', 'cede', 'prioridad', 'preferencia'],
    textos: ['ceda', 'cede el paso', 'no ceder', 'prioridad', 'preferencia'],
  },
  { claves: ['semaforo', 'semaforos', 'disco'], textos: ['semaforo', 'ambar', 'luz roja', 'en rojo'] },
  {
    claves: ['intermitente', 'intermitentes', 'senalizar', 'senaliza'],
    textos: ['intermitente', 'no senaliza', 'senal reglamentaria'],
  },
  {
    claves: ['retrovisor', 'retrovisores', 'espejo', 'espejos'],
    textos: ['retrovisor', 'espejo', 'observa antes', 'observar el trafico'],
  },
  { claves: ['cinturon', 'cinturones'], textos: ['cinturon'] },
  {
    claves: ['distancia', 'distancias', 'separacion'],
    textos: ['distancia', 'proximo al vehiculo de delante', 'separacion'],
  },
  { claves: ['peaton', 'peatones', 'viandante', 'viandantes'], textos: ['peaton'] },
  {
    claves: ['ciclista', 'ciclistas', 'bici', 'bicis', 'bicicleta', 'bicicletas'],
    textos: ['ciclista', 'bici', 'dos ruedas'],
  },
];

/** Shorter words are only searched as they are. */
const MINIMO_SINONIMO = 4;
const MINIMO_RAIZ = 5;

/** `texto`: all that the authority says of the fault. */
export type IndiceFalta = Readonly<{ t: TipoFalta; texto: string; llano: string }>;

/** Made once per list; a search on every letter then only compares texts. */
export const indexarFaltas = (faltas: readonly TipoFalta[], vehiculo?: GrupoVehiculo): IndiceFalta[] =>
  faltas.map((t) => ({
    t,
    texto: normalizar([t.nombre, t.grupo, t.epigrafe, t.ayuda ?? '', criterioDe(t, vehiculo)].join(' ')),
    llano: normalizar(t.llano),
  }));

/**
 * A fault is found when each part of the query, or something that means the same, stands in its text. Where the
 * authority's words say nothing, the plain name and what teachers say of it count too. Its whole plain name always
 * finds it.
 */
export function buscarFaltas(
  indice: readonly IndiceFalta[],
  consulta: string,
  gravedad?: Gravedad | null,
): TipoFalta[] {
  const grupos = terminos(consulta);
  const nombre = normalizar(consulta);
  const hallar = (dice: Dice) =>
    indice.filter(
      (falta) => falta.llano === nombre || grupos.every((grupo) => grupo.some((termino) => dice(falta, termino))),
    );
  let halladas: IndiceFalta[] = [];
  for (const dice of [oficial, dicho('de', 5), dicho('con', 4)]) if (!halladas.length) halladas = hallar(dice);
  return halladas.map(({ t }) => t).filter(({ tipica }) => !gravedad || tipica.includes(gravedad));
}

type Dice = (falta: IndiceFalta, termino: string) => boolean;

const oficial: Dice = ({ texto }, termino) => texto.includes(termino);

const palabrasDe = (conceptos: readonly string[]) =>
  [...new Set(conceptos)].flatMap((concepto) => lista((CONCEPTOS_VOZ[concepto] ?? '').replaceAll('=', '')));

/** What is said of each fault in the car. `de`: only what it is about, the first concept of each of its rules. */
const DICHOS = new Map(
  Object.entries(REGLAS_VOZ).map(([codigo, escritas]) => {
    const reglas = lista(escritas, ';').map((regla) => lista(regla, '+'));
    return [codigo, { de: palabrasDe(reglas.flatMap(([tema = '']) => tema)), con: palabrasDe(reglas.flat()) }];
  }),
);

/** `minimo`: shorter beginnings of words say too little. Half of the faults have a "fren". */
const dicho =
  (que: 'de' | 'con', minimo: number): Dice =>
  (falta, termino) =>
    oficial(falta, termino) ||
    falta.llano.includes(termino) ||
    !!DICHOS.get(falta.t.codigo)?.[que].some(
      (palabra) => palabra.includes(termino) || (palabra.length >= minimo && termino.startsWith(palabra)),
    );

/** The parts of a query, each with its alternatives. */
export function terminos(consulta: string): string[][] {
  const palabras = normalizar(consulta).split(/\s+/).filter(Boolean);
  const grupos: string[][] = [];
  while (palabras.length) {
    const fila = FRASES_SINONIMAS.find(([frase]) => encaja(palabras, frase.split(' ')));
    const escritas = palabras.splice(0, fila ? fila[0].split(' ').length : 1).join(' ');
    grupos.push(fila ? [...fila, escritas] : alternativas(escritas));
  }
  return grupos;
}

/** The words begin with the phrase, or are its beginning while somebody is still typing: "media vu". */
function encaja(palabras: readonly string[], frase: readonly string[]): boolean {
  if (frase.every((palabra, i) => palabras[i] === palabra)) return true;
  const ultima = palabras.length - 1;
  return (
    ultima > 0 && palabras.every((palabra, i) => (i < ultima ? frase[i] === palabra : frase[i]?.startsWith(palabra)))
  );
}

export function alternativas(palabra: string): string[] {
  if (palabra.length < MINIMO_SINONIMO) return [palabra];
  const esDe = (clave: string) =>
    clave.startsWith(palabra) || (palabra.length > clave.length && palabra.startsWith(raiz(clave)));
  const textos = GRUPOS_SINONIMOS.filter(({ claves }) => claves.some(esDe)).flatMap((grupo) => grupo.textos);
  return [...new Set([palabra, ...textos])];
}

/** What stays of a word in its longer forms: "separacion" → "separaci", as in "separaciones". */
const raiz = (clave: string): string => clave.slice(0, Math.max(MINIMO_RAIZ, clave.length - 2));
