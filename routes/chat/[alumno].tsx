import { despues } from '@/shell/despues';

export default despues(({ ConversacionProfesor }) => ConversacionProfesor);
