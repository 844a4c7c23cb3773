import { despues } from '@/shell/despues';

export default despues(({ ClasesAlumno }) => ClasesAlumno);
