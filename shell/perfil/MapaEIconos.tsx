import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { SeccionMapaIconos } from './SeccionMapaIconos';

export function MapaEIconos() {
  return (
    <Pantalla gap={22}>
      <CabeceraVolver titulo="Mapa e iconos" sub="Cómo ves el mapa y las faltas en tus clases" />
      <SeccionMapaIconos />
    </Pantalla>
  );
}
