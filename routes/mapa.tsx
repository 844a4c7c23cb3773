import { MapaEIconos } from '@/shell/perfil/MapaEIconos';

export default MapaEIconos;
