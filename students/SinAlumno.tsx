import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { Vacio } from '@/ui/tarjetas/Vacio';

/** In place of a student whom this phone does not have, or not yet. */
export function SinAlumno({ buscando = false }: { buscando?: boolean }) {
  return (
    <Pantalla>
      <CabeceraVolver titulo={buscando ? 'Buscando alumno…' : 'Alumno no encontrado'} />
      {!buscando && <Vacio texto="Este alumno ya no está en el dispositivo." />}
    </Pantalla>
  );
}
