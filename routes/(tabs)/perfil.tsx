import { Perfil } from '@/shell/perfil/Perfil';

export default Perfil;
