// Rules about exam calls. Each file ("expediente") that a student opens gives two of them.
import { clasePermiso } from '@/catalogue/permisos';
import { type Tablas } from '@/core/esquema';
import { deYmdES, diasDelMes, diasEntre } from '@/core/fechas';

/** In the order in which they are offered. */
export const TEXTO_RESULTADO = {
  pendiente: 'Pendiente',
  apto: 'Apto',
  no_apto: 'No apto',
  no_presentado: 'No presentado',
  aplazado: 'Aplazado',
} as const;

export type ResultadoExamen = keyof typeof TEXTO_RESULTADO;

const textos: Readonly<Record<string, string>> = TEXTO_RESULTADO;

/** One that this app doesn't know yet reads as it is stored. */
export const nombreResultado = (resultado: ResultadoExamen): string => textos[resultado] ?? resultado;

export type Prueba = Tablas['examenes']['prueba'];

export const PRUEBA = { circulacion: 'Circulación', destreza: 'Destreza (pista)' } satisfies Record<Prueba, string>;

/** What its exam is called in an agenda, and among others on the official sheet. */
export const NOMBRE_EXAMEN = {
  circulacion: { agenda: 'Examen práctico', ficha: 'circulación' },
  destreza: { agenda: 'Examen de pista', ficha: 'destreza' },
} satisfies Record<Prueba, Record<'agenda' | 'ficha', string>>;

/**
 * `fecha`: 2025-03-05. `hora`: begins with hours and minutes; without it nobody knows yet when on that day.
 * `profesor_id`: who goes along; null is the student's own teacher.
 */
export type Examen = Readonly<
  Omit<Tablas['examenes'], 'autoescuela_id' | 'alumno_id' | 'actualizado_en' | 'sin_profesor'>
>;

export type ExamenActual = Pick<Examen, 'fecha' | 'resultado' | 'prueba'>;
type Convocatoria = ExamenActual & Pick<Examen, 'expediente'>;
type ConResultado = Pick<Examen, 'resultado' | 'prueba'>;

/** The exam of this licence class has a part on the closed track. */
export const tienePista = (permiso: string | null | undefined): boolean => !['B', 'A'].includes(clasePermiso(permiso));

/** Who passes on the track still has the road to drive. */
const pistaSuperada = ({ resultado, prueba }: ConResultado): boolean => resultado === 'apto' && prueba === 'destreza';

/** The student has passed the exam with it. */
export const aprueba = (examen: ConResultado): boolean => examen.resultado === 'apto' && !pistaSuperada(examen);

/** For where nothing else tells which test it was. */
export const textoResultado = (examen: ConResultado): string =>
  pistaSuperada(examen) ? 'Apto en pista' : nombreResultado(examen.resultado);

/** A call that was held, or that the student missed. One that was put off, or led on to the road, can still be used. */
export const gastada = (examen: ConResultado): boolean =>
  examen.resultado !== 'pendiente' && examen.resultado !== 'aplazado' && !pistaSuperada(examen);

const POR_EXPEDIENTE = 2;

const agotado = (deUno: readonly Convocatoria[]): boolean => deUno.filter(gastada).length >= POR_EXPEDIENTE;

export const porFecha = (a: { fecha: string }, b: { fecha: string }): number =>
  a.fecha === b.fecha ? 0 : a.fecha < b.fecha ? -1 : 1;

/**
 * The last day on which a file takes another call after this one: in half a year, and what was passed on the track holds
 * for two. August 31 gives the last of February.
 */
function caducidad(examen: Convocatoria): string {
  const [a = NaN, m = NaN, d = NaN] = examen.fecha.split('-').map(Number);
  const hasta = m + (pistaSuperada(examen) ? 24 : 6);
  return new Date(Date.UTC(a, hasta - 1, Math.min(d, diasDelMes(a, hasta)))).toISOString().slice(0, 10);
}

/** The calls of the newest file, the earliest first. */
function ultimoExpediente(examenes: readonly Convocatoria[]): { n: number; suyas: Convocatoria[] } {
  const n = Math.max(...examenes.map(({ expediente }) => expediente));
  return { n, suyas: examenes.filter(({ expediente }) => expediente === n).sort(porFecha) };
}

/** The file that a new call on this day belongs to. */
export function expedienteSugerido(examenes: readonly Convocatoria[], fecha: string): number {
  if (!examenes.length) return 1;
  const { n, suyas } = ultimoExpediente(examenes);
  const ultima = suyas.at(-1);
  return ultima && !agotado(suyas) && fecha <= caducidad(ultima) ? n : n + 1;
}

/** What speaks against a call on this day. None of it forbids it: the office may know better. */
export function avisosConvocatoria(
  examenes: readonly Convocatoria[],
  fecha: string,
  expediente: number,
  prueba: Prueba = 'circulacion',
): string[] {
  const avisos: string[] = [];
  const anteriores = examenes.filter((examen) => examen.fecha < fecha).sort(porFecha);
  const suyas = anteriores.filter((examen) => examen.expediente === expediente);
  if (agotado(suyas))
    avisos.push(
      `El expediente ${expediente} ya ha gastado sus dos convocatorias: hace falta un expediente nuevo, con su tasa.`,
    );
  const ultima = suyas.at(-1);
  if (ultima && caducidad(ultima) < fecha)
    avisos.push(
      `Han pasado más de 6 meses desde la convocatoria anterior del expediente ${expediente}: la DGT exige expediente nuevo.`,
    );
  const noAptos = anteriores.filter(({ resultado }) => resultado === 'no_apto').length;
  const ultimoExamen = anteriores.filter(gastada).at(-1);
  if (noAptos >= 2 && ultimoExamen) {
    const espera = noAptos === 2 ? 10 : 15;
    const van = diasEntre(deYmdES(ultimoExamen.fecha), deYmdES(fecha));
    if (van < espera)
      avisos.push(`Tras ${noAptos} no aptos deben pasar al menos ${espera} días desde el último examen (van ${van}).`);
  }
  if (examenes.some((examen) => aprueba(examen) || (examen.resultado === 'apto' && examen.prueba === prueba)))
    avisos.push('Este alumno ya tiene un apto.');
  return avisos;
}

/** How far a student has come, in order. */
export const FASES = [
  { k: 'formacion', t: 'En formación' },
  { k: 'listo', t: 'Listo para examen' },
  { k: 'examen', t: 'En examen' },
  { k: 'finalizado', t: 'Finalizado' },
] as const;

/** The school's word that the training is complete holds until another class is given. */
export const certificadoVigente = (en: number | null | undefined, clases: readonly { inicio: number }[]): boolean =>
  en != null && clases.every(({ inicio }) => inicio <= en);

type Formacion = Readonly<{
  fechaFin?: string | null;
  examenes: readonly Pick<Examen, 'resultado'>[];
  certificadoVigente: boolean;
}>;

export function fase({ fechaFin, examenes, certificadoVigente }: Formacion): (typeof FASES)[number]['k'] {
  if (fechaFin) return 'finalizado';
  if (examenes.some(({ resultado }) => resultado === 'pendiente')) return 'examen';
  return certificadoVigente ? 'listo' : 'formacion';
}

/** Where the student stands, or null before the first call. */
export function resumenExpediente(
  examenes: readonly Convocatoria[],
): { texto: string; tono: 'ok' | 'aviso' | 'neutro' } | null {
  if (!examenes.length) return null;
  if (examenes.some(aprueba)) return { texto: 'Aprobado', tono: 'ok' };
  const { n, suyas } = ultimoExpediente(examenes);
  if (agotado(suyas)) return { texto: `Expediente ${n} agotado: hace falta uno nuevo`, tono: 'aviso' };
  return { texto: `Expediente ${n}: ${suyas.filter(gastada).length} de 2 convocatorias usadas`, tono: 'neutro' };
}
