import { type Simbolo } from '@/ui/simbolos';
import { type TinteApartado } from '@/ui/tintes';
import { Linea } from './Linea';

/** The heading of a tinted box. */
export function Rotulo({ sf, texto, tinte }: { sf: Simbolo; texto: string; tinte: TinteApartado }) {
  return <Linea sf={sf} tamSf={16} texto={texto} lineas={2} s={16} color={tinte.tinta} style={{ gap: 7 }} />;
}
