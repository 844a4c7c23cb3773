import { despues } from '@/shell/despues';

export default despues(({ AgendaEscuela }) => AgendaEscuela);
