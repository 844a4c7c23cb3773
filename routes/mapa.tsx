import { despues } from '@/shell/despues';

export default despues(({ MapaEIconos }) => MapaEIconos);
