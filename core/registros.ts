// What a driving school records about its students and their classes, as the phone keeps it. Records read from the
// stores are shared by all their readers, hence read-only: a change is a new record.
import { type Punto } from '@/device/tipos';
import { type Tablas } from './esquema';

export type AlumnoLocal = Readonly<{
  id: string;
  nombre: string;
  /** Both surnames in one. */
  apellidos: string;
  apellido1?: string;
  apellido2?: string;
  dni?: string;
  email?: string;
  /** The teacher's own notes on the student. */
  notas?: string;
  /** Licence class, "B" when absent. */
  permiso?: string;
  direccion?: string;
  cp?: string;
  poblacion?: string;
  /** Absent on a student created on this phone: "activo". */
  estado?: EstadoAlumno;
  profesorId?: string;
  /** Ready for the exam, says the teacher. */
  aptoExamen?: boolean;
  /** Classes taken before the app. May be negative. */
  clasesAntes?: number;
  creadoEn: number;
  numeroMatricula?: string;
  /** Day on which the training ended. */
  fechaFin?: string;
  resultadoFinal?: 'apto' | 'abandono';
  enServidor?: true;
  /** Has an account of the student app. */
  tieneApp?: true;
}>;

export type EstadoAlumno = 'activo' | 'aprobado' | 'baja';

export type SesionLocal = Readonly<{
  id: string;
  alumnoId: string;
  /** Absent until the server's copy comes back: the class of whoever uses this phone. */
  profesorId?: string;
  /** It counts in a school that the student has left since. */
  deOtraEscuela?: true;
  tipo: string;
  inicio: number;
  /** Null while the class is being recorded. */
  fin: number | null;
  /** Nobody ended it here: `fin` is its last sign of life, and gives way to an end from another phone. */
  finSupuesto?: true;
  metros: number;
  /** The full track. It leaves the phone once the finished class is on the server. */
  puntos: readonly PuntoGps[];
  puntosSimple?: readonly PuntoGps[];
  eventos: readonly Falta[];
  favorita?: boolean;
  nombre?: string;
  /** Habits still to correct. Absent: not looked at yet; empty: nothing to correct. */
  habitos?: readonly string[];
  vial?: ExposicionVial;
  gps?: CalidadGps;
  ficha?: FichaClase;
  /** The slot of the agenda that this class fills. */
  franjaId?: string;
  vehiculoId?: string;
  /** Classes it counts for when somebody decided so. 0 is a decision. */
  clasesConsumidas?: number;
  /** A closed-track class of manoeuvres. */
  prueba?: 'destreza';
  pista?: PistaClase;
  nota?: NotaClase;
  /** Minutes until the end-of-class notice. Never leaves the phone. */
  minutos?: number;
  /** When something was last noted on the closed track, where a clean pass leaves no time. Never leaves the phone. */
  apuntadaEn?: number;
  actualizadoEn?: number;
  enServidor?: true;
  /** Fields, and faults by their ids, that changed on this phone since the server took them. Kept by the repository. */
  porSubir?: readonly string[];
}>;

/** A position of the track. `acc`: accuracy in metres. */
export type PuntoGps = Readonly<Punto & { t: number; acc: number | null }>;

/** A route of the school, kept from the track of a class. */
export type RutaGuardada = Readonly<
  Pick<Tablas['rutas'], 'id' | 'nombre' | 'metros' | 'creado_en' | 'profesor_id'> & {
    /** Who saved it. */
    profesor?: string;
    /** Only in the answer to who asks for this one route. */
    puntos?: readonly PuntoGps[];
  }
>;

/** Light, deficient, eliminatory. */
export type Gravedad = 'L' | 'D' | 'E';

/** A fault of a class. Latitude and longitude 0: it has no place. */
export type Falta = Readonly<{
  id: string;
  t: number;
  lat: number;
  lng: number;
  /** Code of the catalogue, "bloque:…" when only the block is known, "" while nobody said which. */
  tipo: string;
  gravedad: Gravedad | '';
  nota: string;
  origen: 'directo' | 'posterior';
  /** Somebody put its pin elsewhere. */
  movido?: boolean;
  elemento?: ElementoDeFalta;
}>;

/** The road element that a fault has to do with. */
export type ElementoDeFalta = Readonly<{
  tipo: string;
  fuente: string;
  id?: string;
  distancia?: number;
  lat?: number;
  lng?: number;
}>;

/** How much of a class the GPS saw: per cent of its time, gaps, and their seconds. */
export type CalidadGps = Readonly<{ cobertura: number; huecos: number; sinGps: number }>;

/** The road elements that a route passed, counted by kind. */
export type ExposicionVial = Readonly<{
  conteo: Readonly<Record<string, number>>;
  total: number;
  /** Public sources that had answered when it was counted. */
  fuentes: readonly string[];
  calculadoEn: number;
}>;

/** The class's row in the official record. `Trazo`: see `FirmaClase`. */
export type FichaClase<Trazo = string | number> = Readonly<{
  kmInicial?: number;
  kmFinal?: number;
  ejercicios?: readonly string[];
  observaciones?: string;
  firmaAlumno?: FirmaClase<Trazo>;
  firmaProfesor?: FirmaClase<Trazo>;
  /** Seals what both signed. */
  huella?: string;
  /** Seals that their teacher has cancelled. The server opens a sealed row for nobody else. */
  anuladas?: readonly string[];
}>;

/** A signed row, open again. What was filled in stays. */
export function sinFirmas({ firmaAlumno: _, firmaProfesor: __, huella = '', ...ficha }: FichaClase): FichaClase {
  return { ...ficha, anuladas: [...(ficha.anuladas ?? []), huella] };
}

/**
 * `trazo`: path text in a frame of 1000 × 300, or only its length in a class that the repository has answered. The seal
 * covers the members in this order.
 */
export type FirmaClase<Trazo = string | number> = Readonly<{ trazo: Trazo; en: number; lat?: number; lng?: number }>;

/** With the drawings of its signatures: to be shown, sealed or sent. `repo.entera` has it. */
export type SesionEntera = SesionLocal & Readonly<{ ficha?: FichaClase<string> }>;

/** The work of a closed-track class. The per-fault maps are keyed by the fault's id. */
export type PistaClase = Readonly<{
  /** By manoeuvre: "A" to "F", "CDF", "G", "I", "K", "M". */
  maniobras?: Readonly<Record<string, ManiobraHecha>>;
  /** Lap times of the manoeuvres in a row, in milliseconds. */
  tiempos?: readonly number[];
  /** Index in `tiempos`; one past its end for a lap that was never finished. */
  vueltaDe?: Readonly<Record<string, number>>;
  intentoDe?: Readonly<Record<string, number>>;
  bloqueDe?: Readonly<Record<string, string>>;
}>;

export type ManiobraHecha = Readonly<{
  intentos?: number;
  faltas?: readonly string[];
  /** The student masters it. */
  sale?: true;
}>;

export type NotaClase = Readonly<{
  /** For teachers only. */
  texto: string;
  /** What the student reads. */
  paraAlumno?: string;
  autorId?: string;
  autor?: string;
  en: number;
}>;

/** A class with no `profesorId` was recorded on this phone and has not come back from the server yet. */
export const esMia = (sesion: Pick<SesionLocal, 'profesorId'>, yo: string | null | undefined): boolean =>
  !!yo && (sesion.profesorId ?? yo) === yo;
