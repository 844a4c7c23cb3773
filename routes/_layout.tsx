import { Raiz } from '@/shell/Raiz';

export default Raiz;
