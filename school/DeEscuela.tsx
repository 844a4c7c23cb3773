import { type ReactNode } from 'react';
import { useAlDia } from '@/core/foco';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Vacio } from '@/ui/tarjetas/Vacio';
import { useEscuelaJefe } from './escuela';

/**
 * Around each screen of one school. To a head who has lost it, the server answers as if it were empty: no classes, no
 * cars.
 */
export function DeEscuela({ aid, children }: { aid: string; children: ReactNode }) {
  const { escuela, recargar } = useEscuelaJefe(aid);
  useAlDia(recargar);
  if (escuela !== null) return children;
  return (
    <Pantalla conTabs>
      <CabeceraVolver titulo="Autoescuela" />
      <Vacio texto="Esta autoescuela ya no está en tu dirección." />
    </Pantalla>
  );
}
