import { NuevoAlumno } from '@/students/formulario/NuevoAlumno';

export default NuevoAlumno;
