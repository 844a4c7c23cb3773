import { textoDuracion } from '@/core/fechas';
import { type OpcionPestana, Pestanas } from '@/ui/campos/Pestanas';

type Props = {
  /** In minutes. */
  duraciones: readonly number[];
  /** Other choices, after the lengths. */
  otras?: readonly OpcionPestana[];
  /** The `k` of one of those, or minutes as a text. None is on where nothing matches. */
  elegida: string | null;
  onElegir: (k: string) => void;
};

/** How long a class is to be. */
export const Duraciones = ({ duraciones, otras = [], elegida, onElegir }: Props) => (
  <Pestanas
    items={[...duraciones.map((minutos) => ({ k: String(minutos), texto: textoDuracion(minutos) })), ...otras]}
    activa={elegida}
    onCambiar={onElegir}
  />
);
