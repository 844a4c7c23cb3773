import { Resumen } from '@/review/resumen/Resumen';

export default Resumen;
