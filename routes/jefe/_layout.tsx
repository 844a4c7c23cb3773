import { Jefe } from '@/shell/pestanas/Jefe';

export default Jefe;
