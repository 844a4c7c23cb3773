import { despues } from '@/shell/despues';

export default despues(({ Convocatoria }) => Convocatoria);
