import { despues } from '@/shell/despues';

export default despues(({ Resumen }) => Resumen);
