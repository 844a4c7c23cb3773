import { Favoritos } from '@/review/rutas/Favoritos';

export default function RutasDesdePerfil() {
  return <Favoritos volver />;
}
