import { TusHabitos } from '@/review/habitos/TusHabitos';

export default TusHabitos;
