import { type Carga, useCarga } from '@/core/carga';
import { useBusqueda } from '@/core/sync/busqueda';
import { conLosDeAntes } from '@/records/partida';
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

/** The same where a class of before may have led to: its student can be in another school by now. */
export function SinEsteAlumno({ id, ...busqueda }: Busqueda & { id: string }) {
  const { datos, cargando } = useCarga(() => conLosDeAntes({}, [id]), [id]);
  const nombre = datos?.[id];
  if (busqueda.cargando || !nombre) return <SinAlumno {...busqueda} cargando={busqueda.cargando || cargando} />;
  return (
    <Pantalla>
      <CabeceraVolver titulo={nombre} />
      <Vacio texto="Está en otra autoescuela: su ficha se ve allí." />
    </Pantalla>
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
