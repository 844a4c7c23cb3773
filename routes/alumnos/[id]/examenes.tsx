import { despues } from '@/shell/despues';

export default despues(({ ExamenesAlumno }) => ExamenesAlumno);
