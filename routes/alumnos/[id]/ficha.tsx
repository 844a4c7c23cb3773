import { despues } from '@/shell/despues';

export default despues(({ FichaDGT }) => FichaDGT);
