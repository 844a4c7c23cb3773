import { despues } from '@/shell/despues';

export default despues(({ VariasDia }) => VariasDia);
