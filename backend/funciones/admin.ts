import { atender } from '@/backend/acciones';
import { alumnos } from './admin/alumnos';
import { cuenta } from './admin/cuenta';
import { escuelas } from './admin/escuelas';
import { profesores } from './admin/profesores';

/** Everything about accounts: only the server may create them, close them or change their passwords. */
export const admin = atender({ ...cuenta, ...alumnos, ...profesores, ...escuelas });
