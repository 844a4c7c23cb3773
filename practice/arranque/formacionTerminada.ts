import { confirmar } from '@/ui/ventanas/peticiones';

/** Every way of starting a practice asks this first when the student's training is finished, and stops at a no. */
export const empezarConFormacionTerminada = (): Promise<boolean> =>
  confirmar('Su formación está terminada', '¿Empezar igualmente?', { ok: 'Empezar' });
