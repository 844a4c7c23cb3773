import { Alumno } from '@/shell/pestanas/Alumno';

export default Alumno;
