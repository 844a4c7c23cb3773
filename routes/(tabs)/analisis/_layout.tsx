import { PilaAnalisis } from '@/shell/pestanas/PilaJefe';

export const unstable_settings = { initialRouteName: 'index' };

export default PilaAnalisis;
