import { Etiqueta } from '@/ui/etiquetas/Etiqueta';
import { type Detalle } from './detalle';

/** Says whether something is left to tell, where that is not plain to see. */
export function EstadoFalta({ detalle: { completa, sinGravedad } }: { detalle: Detalle }) {
  if (completa) return <Etiqueta tono="ok" texto="Completa" />;
  return sinGravedad && <Etiqueta tono="aviso" texto="Falta la gravedad" />;
}
