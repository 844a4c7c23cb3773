import { despues } from '@/shell/despues';

export default despues(({ SemanaHorario }) => SemanaHorario);
