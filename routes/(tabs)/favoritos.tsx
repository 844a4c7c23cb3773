import { Favoritos } from '@/review/rutas/Favoritos';

export default function PestanaRutas() {
  return <Favoritos />;
}
