import { EditarAlumno } from '@/students/formulario/EditarAlumno';

export default EditarAlumno;
