import { despues } from '@/shell/despues';

export default despues(({ PracticaTutorial }) => PracticaTutorial);
