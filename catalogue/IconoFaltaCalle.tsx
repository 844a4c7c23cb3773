import { BLOQUES, CALLE } from './dibujos/calle';
import { type Dibujo } from './dibujos/formas';
import { Lienzo } from './dibujos/Lienzo';
import { bloqueDeTipo } from './faltas';

const DE_CODIGO = new Map<string, Dibujo>(Object.entries(CALLE));
const DE_BLOQUE = new Map<string, Dibujo>(Object.entries(BLOQUES));

/** The drawing of a fault of the road or of a habit. A teacher's own habit has the danger sign. */
export function IconoFaltaCalle({ codigo, size = 32 }: { codigo: string; size?: number }) {
  const dibujo = DE_CODIGO.get(codigo);
  if (!dibujo) return <IconoBloqueCalle k={bloqueDeTipo(codigo)?.k ?? ''} size={size} />;
  return <Lienzo size={size}>{dibujo()}</Lienzo>;
}

export function IconoBloqueCalle({ k, size = 40 }: { k: string; size?: number }) {
  const dibujo = DE_BLOQUE.get(k) ?? BLOQUES.peligro;
  return <Lienzo size={size}>{dibujo()}</Lienzo>;
}
