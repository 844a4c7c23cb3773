import { FichaDGT } from '@/students/ficha/FichaDGT';

export default FichaDGT;
