// What the teacher types of a new student: the student's data, and the classes that come along.
import { leerEuros } from '@/records/euros';
import { ALUMNO_VACIO, datosValidos, type FormularioAlumno, loQueFalta } from './formulario';

export type Alta = FormularioAlumno &
  Readonly<{
    /** Tells the forms on the screen apart. */
    n: number;
    /** Classes had elsewhere. */
    antes: string;
    contratadas: string;
    precio: string;
  }>;

export const altaVacia = (n: number): Alta => ({ ...ALUMNO_VACIO, n, antes: '', contratadas: '', precio: '' });

/**
 * What keeps several forms from being saved, or null. One that nobody has begun to fill in is left out; any other is
 * somebody's data, which would be gone with the screen.
 */
export function loQueFaltaEn(altas: readonly Alta[]): string | null {
  const empezada = (alta: Alta) => JSON.stringify(alta) !== JSON.stringify(altaVacia(alta.n));
  const i = altas.findIndex((alta) => empezada(alta) && !datosValidos(alta));
  const alta = altas[i] ?? (altas.some(datosValidos) ? undefined : altas[0]);
  const falta = alta ? loQueFalta(alta) : null;
  return falta && altas.length > 1 && i >= 0
    ? `Alumno ${i + 1}: ${falta.charAt(0).toLowerCase()}${falta.slice(1)}`
    : falta;
}

export type ClasesDeAlta = Readonly<{ antes: number; contratadas: number; importe: number | null }>;

/** A whole number, 0 when blank; undefined when it is none, or out of bounds. */
function leerEntero(escrito: string, minimo: number, maximo: number): number | undefined {
  const texto = escrito.trim().replace('−', '-') || '0';
  const n = /^[-+]?\d+$/.test(texto) ? Number(texto) : NaN;
  return n >= minimo && n <= maximo ? n : undefined;
}

/** The classes that were typed, or what is wrong with them. */
export function leerClases(alta: Alta): ClasesDeAlta | string {
  const antes = leerEntero(alta.antes, 0, 500);
  if (antes === undefined) return 'Las clases ya dadas tienen que ser un número (0 si ninguna).';
  const contratadas = leerEntero(alta.contratadas, -200, 200);
  if (contratadas === undefined) return 'Las clases contratadas tienen que ser un número, por ejemplo 10.';
  const importe = leerEuros(alta.precio);
  if (importe === undefined) return 'El precio no se entiende: escríbelo como 300 o 29,90.';
  return { antes, contratadas, importe };
}
