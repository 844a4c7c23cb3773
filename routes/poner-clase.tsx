import { despues } from '@/shell/despues';

export default despues(({ PonerClase }) => PonerClase);
