import { despues } from '@/shell/despues';

export default despues(({ FichaDeEscuela }) => FichaDeEscuela);
