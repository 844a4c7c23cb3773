import { despues } from '@/shell/despues';

export default despues(({ CambiarContrasena }) => CambiarContrasena);
