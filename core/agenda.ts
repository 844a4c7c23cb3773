// The records of the timetable, as the agenda of a teacher and the one of a school share them.
import { type FilaDe } from './base';
import { type FichaClase } from './registros';

/** A slot of the agenda. Who reads it from the server chooses the columns: the optional ones may not be there. */
export type Franja = Readonly<{
  id: string;
  profesor_id?: string;
  inicio: number;
  fin: number;
  /** Null: nobody has the slot yet. */
  alumno_id: string | null;
  vehiculo_id?: string | null;
  nota?: string | null;
  /** The student did not come, or the class was called off. */
  estado?: 'no_vino' | 'anulada' | null;
  /** When the student booked it himself. */
  reservada_en?: string | null;
  /** The row's version. It goes back to the server exactly as it came. */
  actualizado_en?: string;
}>;

/** A practice as the agenda sets it beside the slots. */
export type PracticaDeAgenda = Readonly<{
  id: string;
  alumno_id: string;
  profesor_id?: string | null;
  inicio: number;
  /** Null while the class is going on. */
  fin: number | null;
  /** The slot it was started from. */
  franja_id: string | null;
  ficha?: FichaClase | null;
}>;

/** A day of a teacher's agenda. */
export type DiaAgenda = Readonly<{
  franjas: readonly Franja[];
  dadas: readonly PracticaDeAgenda[];
  /** By student. */
  nombres: Readonly<Record<string, string>>;
  /** By student: why he is no longer in training. */
  fuera: Readonly<Record<string, 'baja' | 'finalizada' | null>>;
  cargado: number;
  /** The server keeps marks and versions of slots. */
  marcas: boolean;
}>;

/** The slots with a student and the practices of a school's week. */
export type SemanaEscuela = Readonly<{
  franjas: readonly (Franja & { profesor_id: string })[];
  practicas: readonly PracticaDeAgenda[];
  /** Names by student. */
  alumnos: Readonly<Record<string, string>>;
}>;

/** What goes on in a school, for its head. */
export type DatosPulso = SemanaEscuela & Readonly<{ cargado: number }>;

/** A class that a student may book. One free slot can offer several starts: `id` and `inicio` together tell them apart. */
export type HuecoReservable = Readonly<FilaDe<'mis_huecos'>>;
