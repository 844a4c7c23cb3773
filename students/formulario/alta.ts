// What the teacher types of a new student: the student's data, and the classes that come along.
import { leerEuros } from '@/records/euros';
import { ALUMNO_VACIO, type FormularioAlumno } from './formulario';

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
