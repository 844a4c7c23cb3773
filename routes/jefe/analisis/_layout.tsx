import { PilaPanelAnalisis } from '@/shell/pestanas/PilaJefe';

export default PilaPanelAnalisis;
