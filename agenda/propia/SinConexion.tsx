import { horaES } from '@/core/fechas';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';

/** Above what this phone still knows; `cargado`: from when that is. */
export const SinConexion = ({ cargado }: { cargado?: number }) => (
  <Txt s={14} c={C.dim} aria-live="polite">
    {cargado === undefined ? 'Sin conexión.' : `Sin conexión: lo último que cargó (${horaES(cargado)}).`}
  </Txt>
);
