import { ClasesAlumno } from '@/students/clases/ClasesAlumno';

export default ClasesAlumno;
