import { despues } from '@/shell/despues';

export default despues(({ Agenda }) => Agenda);
