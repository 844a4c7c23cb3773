import { Linea } from './Linea';
import { type Simbolo } from './simbolos';
import { type TinteApartado } from './tintes';

/** The heading of a tinted box. */
export function Rotulo({ sf, texto, tinte }: { sf: Simbolo; texto: string; tinte: TinteApartado }) {
  return <Linea sf={sf} tamSf={16} texto={texto} s={16} color={tinte.tinta} style={{ gap: 7 }} />;
}
