import { type Gravedad } from '@/core/registros';
import { type GrupoVehiculo } from './permisos';

/** A fault as the exam knows it. Its criterion, a longer text, is in `criterios`. */
export type TipoFalta = Readonly<{
  /** Stored with every class: a code never changes its meaning. */
  codigo: string;
  /** As the authority words it. */
  nombre: string;
  /** As a teacher would say it in the car. */
  llano: string;
  /** Section of the criteria: "4.5"; on the closed track "Clave 12". */
  epigrafe: string;
  /** Chapter of the criteria; on the closed track the manoeuvre. */
  grupo: string;
  /** What it is usually marked as, the recommended gravity first. */
  tipica: readonly [Gravedad, ...Gravedad[]];
  /** How to grade it, in a few words. Searches find it; no screen shows it. */
  ayuda?: string;
  /** The vehicles it exists for; absent: all. */
  permisos?: readonly GrupoVehiculo[];
}>;

/** Faults that are offered under one tile. */
export type BloqueFaltas = Readonly<{ k: string; t: string; codigos: readonly string[] }>;

export const GRAVEDADES: readonly Readonly<{ k: Gravedad; t: string; ayuda: string }>[] = [
  { k: 'L', t: 'Leve', ayuda: 'Incumple sin afectar a nadie' },
  { k: 'D', t: 'Deficiente', ayuda: 'Obstaculiza o dificulta a otros' },
  { k: 'E', t: 'Eliminatoria', ayuda: 'Peligro, o señal grave incumplida' },
];
