import { type PerfilUsuario } from '@/core/perfil';
import { type AlumnoLocal, type SesionLocal } from '@/core/registros';
import { profesorDeLaFicha } from './datos';

type Hoja = Readonly<{
  /** The finished ones, the oldest first, as on paper. */
  clases: readonly SesionLocal[];
  /** Ids of the school, and of the teacher whom the sheet names. */
  escuela: string;
  profesor: string;
}>;

/** What a student's sheet is about, by what the phone knows. `yo` gave the classes that have no teacher yet. */
export function hojaDe(alumno: AlumnoLocal, sesiones: readonly SesionLocal[], yo: PerfilUsuario | null): Hoja {
  const mia = yo?.id ?? '';
  const clases = sesiones
    .filter(({ tipo, fin }) => tipo === 'practica' && fin !== null)
    .sort((a, b) => a.inicio - b.inicio);
  // Who taught the student elsewhere may never have worked in the school that the sheet names.
  const dadas = clases
    .filter(({ deOtraEscuela }) => !deOtraEscuela)
    .map(({ inicio, profesorId }) => ({ inicio, profesor: profesorId ?? mia }));
  return {
    clases,
    escuela: yo?.autoescuela_id ?? '',
    profesor: profesorDeLaFicha(dadas) ?? alumno.profesorId ?? mia,
  };
}
