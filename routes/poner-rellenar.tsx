import { despues } from '@/shell/despues';

export default despues(({ RellenarHuecos }) => RellenarHuecos);
