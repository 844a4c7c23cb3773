import { BotonRedondo } from './BotonRedondo';
import { Sf } from './Sf';
import { type TinteApartado } from './tintes';

type Props = {
  atras?: boolean;
  /** Its spoken name: "Semana anterior". */
  etiqueta: string;
  onPress: () => void;
  tinte: TinteApartado;
  desactivado?: boolean;
};

/** Steps to the day, week or month before or after. */
export function BotonFlecha({ atras, tinte, ...resto }: Props) {
  return (
    <BotonRedondo plano tam={36} style={{ backgroundColor: '#FFFFFF' }} {...resto}>
      <Sf name={atras ? 'chevron.left' : 'chevron.right'} size={14} color={tinte.tinta} />
    </BotonRedondo>
  );
}
