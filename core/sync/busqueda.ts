import { type Carga, useCarga } from '@/core/carga';
import { bajarCambios } from './sync';

/** For a screen about something that this phone lacks: another one may have made it a moment ago. */
export const useBusqueda = (): Carga<true> => useCarga(async () => ((await bajarCambios()) ? null : true), []);
