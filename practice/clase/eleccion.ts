// Which class the practice screen records.
import { esMia, type SesionLocal } from '@/core/registros';
import { type leerFranja } from '@/practice/franja';
import { esVieja, sigueViva, ultimaActividad } from '@/records/sesiones';

type Peticion = Readonly<{
  alumnoId: string;
  /** The class that the teacher asked to go on with. */
  reanudar?: string;
  /** On the closed track. */
  pista: boolean;
  yo: string | undefined;
  /** The student's classes, the newest first. */
  sesiones: readonly SesionLocal[];
  franja: ReturnType<typeof leerFranja>;
}>;

/**
 * Goes on with the teacher's own unfinished class, while it may still be the same one; `abandonadas` are those that still
 * want an end. A new class is not stored before it starts.
 */
export function elegirSesion(
  { alumnoId, reanudar, pista, yo, sesiones, franja }: Peticion,
  ahora: number,
  id: string,
): { sesion: SesionLocal; nueva: boolean; abandonadas: readonly SesionLocal[] } {
  const abiertas = sesiones.filter((sesion) => sesion.fin === null && esMia(sesion, yo));
  const seguida = abiertas.find((s) => s.id === reanudar) ?? abiertas.find((s) => sigueViva(ultimaActividad(s), ahora));
  const abandonadas = abiertas.filter((s) => s !== seguida && esVieja(s, ahora));
  if (seguida) return { sesion: seguida, nueva: false, abandonadas };
  const sesion: SesionLocal = {
    id,
    alumnoId,
    tipo: 'practica',
    inicio: ahora,
    fin: null,
    metros: 0,
    puntos: [],
    eventos: [],
    ...(franja && { franjaId: franja.franjaId }),
    ...(franja?.vehiculoId && { vehiculoId: franja.vehiculoId }),
    ...(pista && { prueba: 'destreza' }),
  };
  return { sesion, nueva: true, abandonadas };
}
