import { type Punto } from '@/device/tipos';
import { crearEmisor } from './emisor';

/** A conversation in the list of chats. */
export type EntradaChat = Readonly<{
  /** The student whose conversation it is. */
  alumno_id: string;
  /** Profile of the other side. */
  otro: string;
  nombre: string;
  /** When the last message came. */
  ultimo: string | null;
  sin_leer: number;
  /** False once they are no longer teacher and student: nothing more can be written. */
  activo: boolean;
}>;

/** A message as it is shown. */
export type MensajeChat = Readonly<{
  id: string;
  mio: boolean;
  /** Null when it is a place, or could not be opened. */
  texto: string | null;
  ubicacion?: Punto;
  /** What stands in place of a message that could not be opened. */
  aviso?: string;
  en: number;
  leido: boolean;
}>;

/** A new message that the app itself announces, over whatever is on screen. */
export type AvisoMensaje = Readonly<{
  /** Profile of the sender. */
  de: string;
  /** The student whose conversation it is. */
  al: string;
  nombre: string;
  texto: string;
}>;

/** Whoever hears the phone's notices passes those of messages on here. */
export const avisoMensaje = crearEmisor<AvisoMensaje>();
