import { despues } from '@/shell/despues';

// The students' stack has the same card, as an `index`: that makes it the one that a bare /alumnos/… leads to.
export default despues(({ FichaAlumno }) => FichaAlumno);
