import { type SesionLocal } from '@/core/registros';
import { grabadoraDe, seguir } from './clase/grabadora';
import { claseDelBuffer, leerBuffer } from './rastreo';

/**
 * An unfinished class with the positions that came after it was last stored. The recording goes on when the app dies,
 * so they may be its last hour.
 */
export function conLoGrabado(sesion: SesionLocal): SesionLocal {
  if (sesion.fin !== null || sesion.id !== claseDelBuffer()) return sesion;
  const desde = sesion.puntos.at(-1)?.t ?? 0;
  const nuevos = leerBuffer().filter(({ t }) => t > desde);
  const { puntos, metros } = seguir(grabadoraDe(sesion), nuevos, 0);
  return puntos === sesion.puntos ? sesion : { ...sesion, puntos, metros };
}
