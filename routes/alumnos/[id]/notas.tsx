import { despues } from '@/shell/despues';

export default despues(({ NotasAlumno }) => NotasAlumno);
