import { Feedback } from '@/shell/perfil/Feedback';

export default Feedback;
