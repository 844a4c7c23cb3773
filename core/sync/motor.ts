import { enComun } from '@/core/enComun';
import { comoFallo, type Fallo } from '@/core/peticiones';
import { type Sistema } from '@/device/tipos';
import { crearBajada } from './bajada';
import { type Puesto } from './envio';
import { crearSubida, type Piezas } from './subida';

/** Changes of one gesture go up together. */
const CALMA = 800;
const SUBIR_CADA = 30_000;
const BAJAR_CADA = 5 * 60_000;

/** Keeps a phone and the server alike, for whoever teaches. Each phone has one of these. */
export function crearSync(
  piezas: Piezas &
    Parameters<typeof crearBajada>[0] & {
      /** Null: nobody who could sync. Undefined: the phone can't say who is signed in. */
      puesto: () => Promise<Puesto | null | undefined>;
    },
) {
  const { cola, repo, marcha } = piezas;

  const enSuPuesto = <T>(tarea: (puesto: Puesto) => Promise<T>) =>
    enComun(async (): Promise<T | Fallo | null> => {
      const sigue = marcha.seguir();
      const puesto = await piezas.puesto();
      if (puesto === undefined) return comoFallo({ message: '' }, 0); // as without network
      if (!puesto || !sigue()) return null;
      try {
        marcha.situar(puesto.escuela);
        return await tarea(puesto);
      } catch (error) {
        marcha.publicar({ fase: 'error', ultimoError: String(error) });
        return comoFallo({ message: String(error) }, 0);
      }
    });
  const subirPendientes = enSuPuesto(crearSubida(piezas));
  const bajarCambios = enSuPuesto(crearBajada(piezas));

  return {
    /** Sends what waits. Resolves when everything queued before the call has been tried. */
    subirPendientes,
    /** Brings what others changed. Resolves when a download that began after the call is in, or with why it is not. */
    bajarCambios,

    /** From now on both happen by themselves, for as long as the process lives. */
    iniciar({ alCambiarRed, alCambiarEstado }: Pick<Sistema, 'alCambiarRed' | 'alCambiarEstado'>): void {
      marcha.publicar({});
      void bajarCambios().then(subirPendientes);

      let espera: ReturnType<typeof setTimeout> | undefined;
      cola.cambio.suscribir((hayNuevo) => {
        if (!hayNuevo) return;
        clearTimeout(espera);
        espera = setTimeout(() => void subirPendientes(), CALMA);
      });
      alCambiarRed((online) => {
        marcha.publicar({ online });
        if (online) void subirPendientes();
      });
      alCambiarEstado((estado) => {
        if (estado === 'activa') void bajarCambios();
      });
      setInterval(() => void subirPendientes(), SUBIR_CADA);
      setInterval(() => {
        if (marcha.estado().online) void bajarCambios();
      }, BAJAR_CADA);
    },

    /** Nobody is signed in, and somebody will be back for what the server does not have yet: only that stays. */
    soltarLoSubido(): void {
      marcha.nuevaGeneracion();
      repo.soltarLoSubido();
      marcha.olvidarMarca();
    },

    /** Nothing of the person who used this phone stays, and what is still running writes nothing more. */
    borrarTodoLocal(): void {
      marcha.nuevaGeneracion();
      repo.vaciar();
      cola.vaciar();
      marcha.olvidarMarca();
    },
  };
}
