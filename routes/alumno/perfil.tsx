import { PerfilAlumno } from '@/student/PerfilAlumno';

export default PerfilAlumno;
