import { Boton } from '@/ui/botones/Boton';
import { Escudo } from '@/ui/ventanas/Escudo';

/** For a batch on its way. It comes up right where the button was that sent it. */
export const Cancelar = ({ onPress }: { onPress: () => void }) => (
  <>
    <Boton variante="suave" texto="Cancelar" onPress={onPress} />
    <Escudo />
  </>
);
