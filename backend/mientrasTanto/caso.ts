import { abrirApp } from '@/backend/pruebasApp';
import { type Cliente } from '@/core/base';

export const app = await abrirApp();

/** A form that somebody has open, and what a colleague does before it is saved. */
export type Caso = {
  que: string;
  quien: string;
  /** Reads what the form shows. Answers what the tap does, which answers what the person is told; null: that it is done. */
  abrir: () => Promise<() => Promise<string | null>>;
  colega: string;
  /** With the colleague's own rights. */
  mientras: (colega: Cliente) => PromiseLike<{ error: unknown }>;
  lee: string | null;
  /** What stands afterwards. */
  hay: string;
  queda: unknown[];
};
