import type { Atras } from './tipos';

/** A page cannot hold back the browser's own button. */
export const atras: Atras = { retener: () => () => {} };
