// One school, as the screens of its head follow it.
import { lunesDe, pulso } from '@/agenda/modelo/jornada';
import { useAhora } from '@/core/ahora';
import { useAlDia, useFresco } from '@/core/foco';
import { PROPIO, useMemoria } from '@/core/memoria';
import { idSemana, panel, pulsos } from './datos';

/** `escuela` is undefined while nobody knows, and null when it is not among this head's schools. */
export function useEscuelaJefe(aid: string) {
  const { datos, fallo, recargar } = useFresco(panel, PROPIO);
  return {
    escuela: datos && (datos.escuelas.find(({ autoescuela_id }) => autoescuela_id === aid) ?? null),
    profesores: datos?.profesores.filter(({ autoescuela_id }) => autoescuela_id === aid) ?? [],
    fallo,
    recargar,
  };
}

/** This week and what goes on right now, renewed every minute. A new week begins with nothing known. */
export function usePulsoJefe(aid: string) {
  const ahora = useAhora();
  const { datos, fallo, recargar } = useMemoria(pulsos, idSemana(aid, lunesDe(0, ahora)));
  useAlDia(recargar);
  return { datos, resumen: datos && pulso(datos.franjas, datos.practicas, ahora), fallo, recargar };
}
