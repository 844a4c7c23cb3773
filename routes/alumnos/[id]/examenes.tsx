import { ExamenesAlumno } from '@/students/examen/ExamenesAlumno';

export default ExamenesAlumno;
