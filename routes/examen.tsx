import { despues } from '@/shell/despues';

const Criterios = despues(({ Criterios }) => Criterios);

export default function CriteriosDesdePerfil() {
  return <Criterios volver />;
}
