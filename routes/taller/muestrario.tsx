import { Muestrario } from '@/ui/muestrario/Muestrario';

export default Muestrario;
