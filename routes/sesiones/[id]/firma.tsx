import { despues } from '@/shell/despues';

export default despues(({ FirmarClase }) => FirmarClase);
