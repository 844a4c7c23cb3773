import { crearEmisor } from '@/core/emisor';

/** Screens that explain themselves. */
export type ClaveAyuda =
  | 'alumnos'
  | 'agenda'
  | 'chat'
  | 'rutas'
  | 'gestion'
  | 'analisis'
  | 'criterios'
  | 'inicio'
  | 'clases'
  | 'reservar'
  | 'mensajes';

export type PeticionTutorial = {
  /** Asked by the app itself: only who has not seen the tour gets it. */
  primera: boolean;
  /** The help of one screen. Without it, the whole tour. */
  pantalla?: ClaveAyuda;
};

/** Asks for the guided tour. */
export const pedirTutorial = crearEmisor<PeticionTutorial>();
