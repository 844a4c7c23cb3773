import { Faltas } from '@/catalogue/muestrario/Faltas';

export default Faltas;
