import { PilaAutoescuela } from '@/shell/pestanas/PilaJefe';

export default PilaAutoescuela;
