import { vi } from 'vitest';
import { abrirApp } from '@/backend/pruebasApp';

export const app = await abrirApp();

// The app takes a breath of a second before it asks again by itself.
const { setTimeout: esperar } = globalThis;
vi.stubGlobal('setTimeout', (hacer: () => void, ms = 0, ...con: []) => esperar(hacer, ms === 1000 ? 0 : ms, ...con));

/** Something that a person changes, and two taps that ask for it. */
export type Caso = {
  que: string;
  quien: string;
  /**
   * A form that opens, with the ids that it keeps until it is done with. Answers what a tap does, which answers what the
   * person is told; null: that it is done.
   */
  abrir: () => Promise<Tocar> | Tocar;
  /** Of a tap that asks for several things, what goes astray is the answer to the request with this in it. */
  pierde?: string;
  /** After the lost answer the app looks for itself whether it is done. */
  mira?: true;
  /** What is there, without what was there before. */
  hay: string;
  queda: unknown[];
};
type Tocar = (vez: 'primera' | 'segunda') => Promise<string | null>;

export const id = () => crypto.randomUUID();
