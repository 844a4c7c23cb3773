import { PilaAnalisis } from '@/shell/pestanas/PilaJefe';

export default PilaAnalisis;
