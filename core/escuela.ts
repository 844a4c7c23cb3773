// What the head of a school works with, as the server tells it.

export type ResumenEscuela = Readonly<{
  autoescuela_id: string;
  nombre: string;
  profesores: number;
  profesores_activos_30d: number;
  alumnos_activos: number;
  alumnos_activos_30d: number;
  alumnos_aptos: number;
  alumnos_aprobados: number;
  practicas: number;
  horas: number;
  km: number;
  ultima_practica: string | null;
}>;

export type ProfesorDePanel = Readonly<{
  profesor_id: string;
  autoescuela_id: string;
  nombre: string;
  rol: 'admin' | 'profesor';
  estado: 'activo' | 'baja';
  nickname: string | null;
  email_contacto: string | null;
  alumnos: number;
  ultima_practica: string | null;
  /** Has never signed in: the password is still the one handed out. */
  clave_sin_cambiar: boolean;
}>;

export type Vehiculo = Readonly<{
  id: string;
  /** As `normalizarMatricula` leaves it. */
  matricula: string;
  modelo: string | null;
  cambio: 'manual' | 'automatico';
  /** A car when absent. */
  tipo?: 'turismo' | 'moto' | 'camion' | 'remolque' | 'autobus';
  /** Last day of the roadworthiness test. */
  itv_hasta: string | null;
  seguro_hasta: string | null;
}>;

/** `km` is the odometer; the other two are this week's. */
export type VehiculoDeFlota = Vehiculo & Readonly<{ km: number | null; clasesSemana: number; kmSemana: number }>;

export type CuentaDeOficina = Readonly<{
  existe: boolean;
  usuario: string | null;
  activa: boolean;
  /** When somebody last signed in with it. */
  ultimaEntrada: number | null;
}>;

/** A class in the list of a teacher's classes. */
export type ClaseDeProfesor = Readonly<{
  sesion_id: string;
  inicio: string;
  fin: string;
  minutos: number;
  alumno: string;
  km: number;
  /** No track: the kilometres mean nothing. */
  sin_traza: boolean;
}>;
