import { CabeceraVolver } from '@/ui/CabeceraVolver';
import { Pantalla } from '@/ui/Pantalla';
import { SeccionMapaIconos } from './SeccionMapaIconos';

export function MapaEIconos() {
  return (
    <Pantalla gap={22}>
      <CabeceraVolver titulo="Mapa e iconos" sub="Cómo ves el mapa y las faltas en tus clases" />
      <SeccionMapaIconos />
    </Pantalla>
  );
}
