import { despues } from '@/shell/despues';

export default despues(({ FichaAlumno }) => FichaAlumno);
