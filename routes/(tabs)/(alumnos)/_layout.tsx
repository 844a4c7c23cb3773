import { Pila } from '@/shell/pestanas/Pila';

/** Also below a card that was opened by its address. */
export const unstable_settings = { initialRouteName: 'index' };

export default Pila;
