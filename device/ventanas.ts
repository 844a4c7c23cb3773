import type { Ventanas } from './tipos';

export const ventanas: Ventanas = { vigilar() {} };
