import { type AlumnoLocal, type SesionLocal } from '@/core/registros';
import { type Revision } from '@/review/clase';

/** What every form of the summary is given. */
export type PropsResumen = {
  clase: SesionLocal;
  revision: Revision;
  /** Null: not on this phone. */
  alumno: AlumnoLocal | null;
  /** Among all the student's classes, from 1. */
  numero: number | undefined;
  titulo: string;
  /** Absent right after the class: the way out leads to the signatures. */
  onVolver?: () => void;
};
