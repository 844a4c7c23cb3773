import { Pila } from '@/shell/pestanas/Pila';

export default Pila;
