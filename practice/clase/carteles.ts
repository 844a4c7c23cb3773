// The one line of trouble at the top of the practice screen.
import { sinLugar } from '@/records/faltas';
import { duracionTexto } from '@/ui/texto/formato';
import { type FotoClase } from './claseEnCurso';
import { type EstadoGrabadora } from './grabadora';

type TextoCartel = Readonly<{ texto: string; grave?: boolean }>;

const SILENCIO = 15_000;
export const SILENCIO_GRAVE = 60_000;

const silencioDe = ({ ultimaSenal }: EstadoGrabadora, ahora: number) => (ultimaSenal ? ahora - ultimaSenal : 0);

/** Of a car that has not been heard of for a while nobody knows how fast it goes. */
export const velocidadDe = (gps: EstadoGrabadora, ahora: number): number | null =>
  silencioDe(gps, ahora) > SILENCIO ? null : gps.velocidad;

export const CARTEL_SIN_SITIO: TextoCartel = {
  texto: 'El móvil está lleno y no guarda la clase. No cierres la app.',
  grave: true,
};

function cartelSenal(silencio: number): TextoCartel | null {
  if (silencio <= SILENCIO) return null;
  const tiempo = silencio < SILENCIO_GRAVE ? `${Math.round(silencio / 1000)} s` : duracionTexto(silencio);
  const texto = `Sin señal GPS desde hace ${tiempo}`;
  return silencio > SILENCIO_GRAVE ? { texto: `${texto}. Comprueba que el GPS está activo.`, grave: true } : { texto };
}

/** What the teacher should know first. `fin` stays for a few seconds only, so it does not wait for the others. */
export function cartelDePractica(
  { sesion, gps, sinSitio }: FotoClase,
  ahora: number,
  { fin, voz }: { fin: string | null; voz: string | null },
): TextoCartel | null {
  if (fin) return { texto: fin };
  if (gps.error) return { texto: gps.error };
  const senal = cartelSenal(silencioDe(gps, ahora));
  if (senal) return senal;
  if (sinSitio) return CARTEL_SIN_SITIO;
  const n = sesion.eventos.filter(sinLugar).length;
  if (n) {
    const faltas = n === 1 ? 'Falta apuntada: irá' : `${n} faltas apuntadas: irán`;
    return { texto: `${faltas} al mapa en cuanto haya señal GPS.` };
  }
  return voz ? { texto: voz } : null;
}
