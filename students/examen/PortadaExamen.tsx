import { type ComponentProps } from 'react';
import { DibujoBirrete } from '@/ui/dibujos/DibujoBirrete';
import { Portada } from '@/ui/tarjetas/Portada';
import { TINTE } from '@/ui/tintes';

type Props = Omit<ComponentProps<typeof Portada>, 'tinte' | 'dibujo'>;

export function PortadaExamen(props: Props) {
  return (
    <Portada {...props} tinte={TINTE.alumnos} dibujo={<DibujoBirrete ancho={88} />} sitio={{ top: 8, right: 12 }} />
  );
}
