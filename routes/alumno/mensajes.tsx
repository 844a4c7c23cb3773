import { despues } from '@/shell/despues';

export default despues(({ MensajesAlumno }) => MensajesAlumno);
