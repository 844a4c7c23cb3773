import { Practica } from '@/practice/Practica';

export default Practica;
