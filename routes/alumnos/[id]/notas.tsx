import { NotasAlumno } from '@/students/notas/NotasAlumno';

export default NotasAlumno;
