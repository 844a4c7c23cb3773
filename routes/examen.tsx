import { Criterios } from '@/catalogue/consulta/Criterios';

export default function CriteriosDesdePerfil() {
  return <Criterios volver />;
}
