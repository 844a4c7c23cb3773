import { CambiarContrasena } from '@/shell/CambiarContrasena';

export default CambiarContrasena;
