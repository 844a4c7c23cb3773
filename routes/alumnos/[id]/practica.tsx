import { despues } from '@/shell/despues';

export default despues(({ Practica }) => Practica);
