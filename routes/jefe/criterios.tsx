import { Criterios } from '@/catalogue/consulta/Criterios';

export default function PestanaCriterios() {
  return <Criterios />;
}
