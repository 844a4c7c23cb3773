import { SIN_COBERTURA } from '@/core/peticiones';
import { Esqueleto } from './Esqueleto';
import { Vacio } from './Vacio';

type Props = {
  /** The last attempt failed. */
  fallo: boolean;
  recargar: () => void;
  texto?: string;
  /** Of the placeholder. */
  filas?: number;
};

/** In place of what has not come yet: a placeholder, or why it did not come and a way to ask again. */
export const SinDatos = ({ fallo, recargar, texto = SIN_COBERTURA, filas }: Props) =>
  fallo ? <Vacio texto={texto} accion={{ texto: 'Reintentar', onPress: recargar }} /> : <Esqueleto filas={filas} />;
