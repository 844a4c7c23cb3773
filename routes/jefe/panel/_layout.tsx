import { PilaPanel } from '@/shell/pestanas/PilaJefe';

export default PilaPanel;
