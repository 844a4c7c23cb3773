import { useModulosAlumno } from '@/core/misDatos';
import { useMensajeTocado } from '@/shell/conversacion';
import { type Pestana } from './Barra';
import { ConPestanas } from './ConPestanas';

const PESTANAS: readonly Pestana[] = [{ ruta: 'perfil', titulo: 'Perfil', sf: 'person.crop.circle' }];

/** The student's tabs. */
export function Alumno() {
  useModulosAlumno(); // loads the student's record, which the reminders follow
  useMensajeTocado(true);
  return <ConPestanas pestanas={PESTANAS} />;
}
