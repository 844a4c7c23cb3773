import { Plataforma } from '@/shell/pestanas/Plataforma';

export default Plataforma;
