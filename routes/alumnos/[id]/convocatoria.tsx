import { Convocatoria } from '@/students/examen/Convocatoria';

export default Convocatoria;
