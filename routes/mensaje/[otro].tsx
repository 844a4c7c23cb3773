import { despues } from '@/shell/despues';

export default despues(({ ConversacionAlumno }) => ConversacionAlumno);
