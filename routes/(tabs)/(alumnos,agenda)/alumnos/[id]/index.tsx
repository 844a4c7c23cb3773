import { FichaAlumno } from '@/students/alumno/FichaAlumno';

export default FichaAlumno;
