import { useMemo } from 'react';
import { useLocalSearchParams, useRouter } from 'expo-router';
import { esDemo, ultimasMuestras } from '@/core/demo';
import { usePerfil } from '@/core/perfil';
import { useVolver } from '@/ui/pantalla/volver';
import { Conversacion } from './Conversacion';
import { Buscando, useConversacion } from './useConversacion';

/** A conversation as the teacher sees it. */
export function ConversacionProfesor() {
  const { alumno = '', otro = '' } = useLocalSearchParams<{ alumno: string; otro: string }>();
  const router = useRouter();
  const volver = useVolver();
  const yo = usePerfil()?.id;
  const demo = useMemo(() => (esDemo(alumno) ? ultimasMuestras()?.mensajesDemo() : undefined), [alumno]);
  const chat = useConversacion(alumno, otro);

  const comun = { otro, alumnoId: alumno, onVolver: volver };
  if (yo && demo) return <Conversacion {...comun} yo={yo} nombre="Alumno Tutorial" demo={demo} />;
  if (!yo || chat === undefined) return <Buscando />;
  const pila = chat?.nombre.split(' ')[0];
  return (
    <Conversacion
      {...comun}
      yo={yo}
      nombre={chat?.nombre}
      soloLectura={
        chat?.activo === false
          ? `${pila} ya no es tu alumno: puedes leer vuestros mensajes, pero no escribirle.`
          : undefined
      }
      onAbrir={() => router.push({ pathname: '/(tabs)/(alumnos)/alumnos/[id]', params: { id: alumno } })}
    />
  );
}
