import { despues } from '@/shell/despues';

export default despues(({ TuFirma }) => TuFirma);
