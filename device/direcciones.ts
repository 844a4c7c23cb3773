import { config } from './config';

/** Addresses also come from the server, so only harmless kinds go to the system; plain http only to the backend itself. */
export const sePuedeAbrir = (url: string): boolean =>
  /^(https|tel|mailto|comgooglemaps):/i.test(url) || url.startsWith(`${config.servidor}/`);
