import { useModulosAlumno } from '@/core/misDatos';
import { useMensajeTocado } from '@/shell/conversacion';
import { type Pestana } from './Barra';
import { ConPestanas } from './ConPestanas';

const MENSAJES: Pestana = { ruta: 'mensajes', titulo: 'Mensajes', sf: 'bubble.left.and.bubble.right' };
const PERFIL: Pestana = { ruta: 'perfil', titulo: 'Perfil', sf: 'person.crop.circle' };

/** The student's tabs. */
export function Alumno() {
  const { chat } = useModulosAlumno();
  useMensajeTocado(true);
  return <ConPestanas pestanas={chat ? [MENSAJES, PERFIL] : [PERFIL]} />;
}
