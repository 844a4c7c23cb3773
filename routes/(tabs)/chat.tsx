import { despues } from '@/shell/despues';

export default despues(({ Mensajes }) => Mensajes);
