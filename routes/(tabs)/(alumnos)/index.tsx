import { Alumnos } from '@/students/lista/Alumnos';

export default Alumnos;
