import { despues } from '@/shell/despues';

export default despues(({ TusHabitos }) => TusHabitos);
