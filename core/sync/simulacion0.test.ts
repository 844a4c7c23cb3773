import { simular } from './simulacion.prueba';

simular(0);
