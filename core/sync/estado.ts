import { useEmisor } from '@/core/emisor';
import { kv } from '@/core/kv';
import { cola } from '@/core/repo';
import { crearMarcha, type EstadoSync } from './marcha';

/** This phone's own. Screens follow it before anybody asks the server. */
export const marcha = crearMarcha(kv, cola);

export const useSync = (): EstadoSync => useEmisor(marcha.cambio, marcha.estado);
