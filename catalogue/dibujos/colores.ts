/** The fault itself. */
export const ROJO = '#D64545';
/** The learner's vehicle. */
export const AZUL = '#1F6FB2';
/** Outlines and dark bodies. */
export const TINTA = '#16222B';
/** Motion, and what asks for attention. */
export const NARANJA = '#F08A24';
export const ASFALTO = '#5E6E7A';
/** Glass. */
export const CIELO = '#BFD9EA';
/** Other vehicles. */
export const GRIS = '#AEBAC2';
export const VERDE = '#2FA36B';
export const AMBAR = '#F2A516';
/** Loading docks, and the second air line of a trailer. */
export const AMARILLO = '#F2C230';
export const CESPED = '#7DBB6A';
/** Road markings that lie on no road. */
export const ARCEN = '#8695A0';
export const APAGADA = '#46535D';
export const BLANCO = '#FFFFFF';
/** Pale metal. */
export const CHAPA = '#E6EBEE';
export const CRUCE = '#C5CED5';
