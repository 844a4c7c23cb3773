import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Vacio } from '@/ui/tarjetas/Vacio';

/** In place of any screen of a school that its head has lost. */
export const SinEscuela = ({ titulo }: { titulo: string }) => (
  <Pantalla conTabs>
    <CabeceraVolver titulo={titulo} />
    <Vacio texto="Esta autoescuela ya no está en tu dirección." />
  </Pantalla>
);
