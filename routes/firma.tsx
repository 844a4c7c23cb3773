import { TuFirma } from '@/shell/perfil/TuFirma';

export default TuFirma;
