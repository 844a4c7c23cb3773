import { Pila } from '@/shell/pestanas/Pila';

/** Also below a screen that was opened by its address, or loaded again. */
export const unstable_settings = { initialRouteName: 'index' };

export default Pila;
