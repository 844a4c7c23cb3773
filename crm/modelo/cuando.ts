import { DIAS_ES, diasEntre, diaSemana, horaES, partes } from '@/core/fechas';

const CERCANOS = new Map([
  [-1, 'ayer'],
  [0, 'hoy'],
  [1, 'mañana'],
]);

/** "mañana, 09:30" · "mié 11". Midnight stands for a day without an hour. */
export function cuandoCorto(t: number, ahora: number): string {
  const dia = CERCANOS.get(diasEntre(ahora, t)) ?? `${DIAS_ES[diaSemana(t)]?.slice(0, 3)} ${partes(t).d}`;
  const hora = horaES(t);
  return hora === '00:00' ? dia : `${dia}, ${hora}`;
}
