import { Caida } from '@/shell/Caida';
import { Raiz } from '@/shell/Raiz';

export { Caida as ErrorBoundary };
export default Raiz;
