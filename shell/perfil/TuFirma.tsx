import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Txt } from '@/ui/texto/Txt';
import { C } from '@/ui/tokens';
import { SeccionFirma } from './SeccionFirma';

export function TuFirma() {
  return (
    <Pantalla gap={18}>
      <CabeceraVolver titulo="Tu firma" sub="Se pone sola al cerrar cada clase" />
      <SeccionFirma titulo={false} />
      <Txt s={14} lh={20} c={C.dim}>
        Dibújala una vez: se estampa en la ficha DGT de cada clase que cierres. La puedes cambiar cuando quieras; las
        clases ya firmadas se quedan con la de entonces.
      </Txt>
    </Pantalla>
  );
}
