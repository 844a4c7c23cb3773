import { despues } from '@/shell/despues';

export default despues((todas) => todas.MisClases);
