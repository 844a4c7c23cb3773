import { type ReactNode } from 'react';
import { useCarga } from '@/core/carga';
import { useDemo } from '@/core/demo';
import { useAlDia } from '@/core/foco';
import { supabase } from '@/core/supabase';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Vacio } from '@/ui/tarjetas/Vacio';

/**
 * Around each screen of one school. To a head who has lost it, the server answers as if it were empty: no classes, no
 * cars. Every minute only this is asked, and not for the school's figures, which take all its classes.
 */
export function DeEscuela({ aid, children }: { aid: string; children: ReactNode }) {
  const { muestras } = useDemo();
  const { datos: dirige, recargar } = useCarga(async () => (await supabase.rpc('que_dirijo')).data, []);
  useAlDia(recargar);
  if (muestras || !dirige || dirige.includes(aid)) return children;
  return (
    <Pantalla conTabs>
      <CabeceraVolver titulo="Autoescuela" />
      <Vacio texto="Esta autoescuela ya no está en tu dirección." />
    </Pantalla>
  );
}
