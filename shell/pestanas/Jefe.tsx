import { type Pestana } from './Barra';
import { ConPestanas } from './ConPestanas';

const PESTANAS: readonly Pestana[] = [{ ruta: 'perfil', titulo: 'Perfil', sf: 'person.crop.circle' }];

/** The tabs of heads who don't teach. */
export function Jefe() {
  return <ConPestanas pestanas={PESTANAS} />;
}
