import { despues } from '@/shell/despues';

const Favoritos = despues(({ Favoritos }) => Favoritos);

export default function PestanaRutas() {
  return <Favoritos />;
}
