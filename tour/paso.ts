import { type FaseDemo } from '@/core/demo';
import { type Simbolo } from '@/ui/simbolos';

/** Whom the tour is written for. "jefeClase" heads a school and teaches too. */
export type Guia = 'alumno' | 'jefe' | 'jefeClase' | 'profesor';

/** Screens that a help opens above the one that it was asked from. */
export type Sitio =
  | 'ficha'
  | 'practica'
  | 'revision'
  | 'firma'
  | 'notas'
  | 'conversacion'
  | 'claseAlumno'
  | 'profesores'
  | 'profesor'
  | 'vehiculos'
  | 'estadisticas';

export type Paso = Readonly<{
  icono: Simbolo;
  titulo: string;
  texto: string;
  /** What is lit. Without it, the tab of `pestana`; without both the bubble stands alone. */
  zona?: string;
  /** The tab to go to, by its route. */
  pestana?: string;
  /** Absent: the screen that the help was asked from. */
  en?: Sitio;
  demo?: FaseDemo;
  /** The sample route is open. */
  ruta?: boolean;
  /** The day's first free hour is chosen. */
  hueco?: boolean;
}>;

export const CIFRADO = 'Los mensajes van cifrados: solo los leéis vosotros dos.';
