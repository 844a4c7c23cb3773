import { useEffect } from 'react';
import { programarAvisosAlumno } from '@/core/avisos';
import { useModulosAlumno } from '@/core/misDatos';
import { sistema } from '@/device/sistema';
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
  // The notices before each class are set anew when the app comes back: the phone may not have allowed them before.
  useEffect(
    () =>
      sistema.alCambiarEstado((estado) => {
        if (estado === 'activa') void programarAvisosAlumno();
      }),
    [],
  );
  return (
    <ConPestanas pestanas={[INICIO, CLASES, ...(reservas ? [RESERVAR] : []), ...(chat ? [MENSAJES] : []), PERFIL]} />
  );
}
