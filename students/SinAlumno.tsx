import { type Carga } from '@/core/carga';
import { useBusqueda } from '@/core/sync/busqueda';
import { CabeceraVolver } from '@/ui/pantalla/CabeceraVolver';
import { Pantalla } from '@/ui/pantalla/Pantalla';
import { SinDatos } from '@/ui/tarjetas/SinDatos';
import { Vacio } from '@/ui/tarjetas/Vacio';

type Busqueda = Pick<Carga<unknown>, 'cargando' | 'fallo' | 'recargar'>;

/** In place of a student who is still being looked for, or is nowhere. */
export function SinAlumno(busqueda: Busqueda) {
  const { cargando, fallo } = busqueda;
  return (
    <Pantalla>
      <CabeceraVolver titulo={cargando ? 'Buscando alumno…' : fallo ? 'Alumno' : 'Alumno no encontrado'} />
      <Hueco {...busqueda} />
    </Pantalla>
  );
}

function Hueco({ cargando, fallo, recargar }: Busqueda) {
  if (!cargando && !fallo) return <Vacio texto="Este alumno ya no está en el dispositivo." />;
  return (
    <SinDatos fallo={!cargando} recargar={recargar} texto="Sin conexión: el alumno se ve con cobertura." filas={2} />
  );
}

/** The same for a student whom this phone does not have. It asks the server. */
export function BuscarAlumno() {
  return <SinAlumno {...useBusqueda()} />;
}

/** The same within a screen that has its own title. */
export function BuscarAlumnoAqui() {
  return <Hueco {...useBusqueda()} />;
}
