// What the head of a school works with, as the server tells it.
import { type FilaDe } from './base';
import { type Tablas } from './esquema';

export type ResumenEscuela = Readonly<FilaDe<'resumen_admin'>>;

/** `clave_sin_cambiar`: has never signed in, the password is still the one handed out. */
export type ProfesorDePanel = Readonly<FilaDe<'profesores_admin'>>;

/** `matricula`: as `normalizarMatricula` leaves it. No `tipo` is a car. */
export type Vehiculo = Readonly<
  Pick<Tablas['vehiculos'], 'id' | 'matricula' | 'modelo' | 'cambio' | 'itv_hasta' | 'seguro_hasta'> &
    Partial<Pick<Tablas['vehiculos'], 'tipo'>>
>;

/** `km` is the odometer; the other two are this week's. */
export type VehiculoDeFlota = Vehiculo & Readonly<{ km: number | null; clasesSemana: number; kmSemana: number }>;

export type CuentaDeOficina = Readonly<{
  existe: boolean;
  usuario: string | null;
  activa: boolean;
  /** When somebody last signed in with it. */
  ultimaEntrada: number | null;
}>;

/** A class in the list of a teacher's classes. `sin_traza`: the kilometres mean nothing. */
export type ClaseDeProfesor = Readonly<Omit<FilaDe<'agenda_profesor'>, 'autoescuela'>>;
