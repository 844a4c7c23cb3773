import { despues } from '@/shell/despues';

export default despues(({ EditarAlumno }) => EditarAlumno);
