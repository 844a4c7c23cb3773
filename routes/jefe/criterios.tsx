import { despues } from '@/shell/despues';

const Criterios = despues(({ Criterios }) => Criterios);

export default function PestanaCriterios() {
  return <Criterios />;
}
