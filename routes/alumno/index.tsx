import { Inicio } from '@/student/inicio/Inicio';

export default Inicio;
