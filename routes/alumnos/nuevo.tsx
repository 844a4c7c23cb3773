import { despues } from '@/shell/despues';

export default despues(({ NuevoAlumno }) => NuevoAlumno);
