import { Pestanas } from '@/shell/pestanas/Pestanas';

export default Pestanas;
