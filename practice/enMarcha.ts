// The class whose screen is open. A tapped notice may have put other screens above it, where it must not be started,
// taken up or ended a second time.
import { router } from 'expo-router';
import { crearEmisor, useEmisor } from '@/core/emisor';
import { type SesionLocal } from '@/core/registros';

type EnMarcha = Pick<SesionLocal, 'id' | 'alumnoId'>;

const cambio = crearEmisor();
let clase: EnMarcha | null = null;

function poner(nueva: EnMarcha | null) {
  clase = nueva;
  cambio.emitir();
}

/** Gives back the function to call when its screen closes. */
export function publicarClase(nueva: EnMarcha): () => void {
  poner(nueva);
  return () => {
    if (clase === nueva) poner(null);
  };
}

export const useClaseEnMarcha = (): EnMarcha | null => useEmisor(cambio, () => clase);

/** Closes whatever lies above the class. False: there is none. */
export function volverALaClase(): boolean {
  if (!clase) return false;
  router.dismissTo({ pathname: '/alumnos/[id]/practica', params: { id: clase.alumnoId } });
  return true;
}
