import { PilaAutoescuela } from '@/shell/pestanas/PilaAutoescuela';

export default PilaAutoescuela;
