import { FirmarClase } from '@/review/firma/FirmarClase';

export default FirmarClase;
