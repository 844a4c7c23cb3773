import { useModulosAlumno } from '@/core/misDatos';
import { useMensajeTocado } from '@/shell/conversacion';
import { type Pestana } from './Barra';
import { ConPestanas } from './ConPestanas';

const INICIO: Pestana = { ruta: 'index', titulo: 'Inicio', sf: 'house' };
const CLASES: Pestana = { ruta: 'clases', titulo: 'Clases', sf: 'map' };
const RESERVAR: Pestana = { ruta: 'reservar', titulo: 'Reservar', sf: 'calendar.badge.plus', md: 'event_available' };
const MENSAJES: Pestana = { ruta: 'mensajes', titulo: 'Mensajes', sf: 'bubble.left.and.bubble.right' };
const PERFIL: Pestana = { ruta: 'perfil', titulo: 'Perfil', sf: 'person.crop.circle' };

/** The student's tabs. */
export function Alumno() {
  const { reservas, chat } = useModulosAlumno();
  useMensajeTocado(true);
  return (
    <ConPestanas pestanas={[INICIO, CLASES, ...(reservas ? [RESERVAR] : []), ...(chat ? [MENSAJES] : []), PERFIL]} />
  );
}
