import { Cuenta } from '@/platform/Cuenta';

export default Cuenta;
