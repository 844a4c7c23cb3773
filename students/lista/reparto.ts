// Which students the list shows, and what it says when there are none.
import { type AlumnoLocal } from '@/core/registros';
import { enOrden } from '@/core/texto';
import { coincide } from '@/records/busqueda';
import { aprobadoDe, enFormacion, nombreCompleto } from '@/records/estado';
import { type FiltroTipos, pasaFiltro } from '@/students/permisos';

type Peticion = Readonly<{
  /** Whose students these are: a teacher's id, or everybody's. */
  de: string | 'todos' | undefined;
  /** Looks through the whole school: other teachers' students too, those who have finished, and those who were dropped. */
  consulta: string;
  /** Those who left too, for whom only a search looks. */
  todos: ReadonlyMap<string, AlumnoLocal>;
  tipos: FiltroTipos;
  /** The guided tour's student, while it runs. */
  demo?: AlumnoLocal;
}>;

type Reparto = Readonly<{
  lista: readonly AlumnoLocal[];
  aprobados: readonly AlumnoLocal[];
  /** Students in training, and those among them who are ready for the exam, whatever is searched or filtered. */
  activos: number;
  listos: number;
  /** In training or not. */
  tieneAlumnos: boolean;
}>;

export function repartir(alumnos: readonly AlumnoLocal[], { de, consulta, todos, tipos, demo }: Peticion): Reparto {
  const suyos = de === 'todos' ? alumnos : alumnos.filter(({ profesorId }) => de && profesorId === de);
  const activos = suyos.filter(enFormacion);
  const buscando = consulta.trim() !== '';
  const hallados = buscando ? buscar(alumnos, todos, consulta) : demo ? [demo, ...activos] : activos;
  const pasa = ({ permiso }: AlumnoLocal) => pasaFiltro(tipos, permiso);
  return {
    lista: hallados.filter(pasa),
    aprobados: buscando ? [] : suyos.filter(aprobadoDe).filter(pasa),
    activos: activos.length,
    listos: activos.filter(({ aptoExamen }) => aptoExamen).length,
    tieneAlumnos: suyos.length > 0,
  };
}

/** What is left of the name of who was dropped for good. */
const SIN_NOMBRE = /^Alumno [0-9A-F]{6}$/;

/** Whoever was dropped comes last: it may have been a mistake. */
function buscar(alumnos: readonly AlumnoLocal[], todos: Peticion['todos'], consulta: string): AlumnoLocal[] {
  const fuera = [...todos.values()].filter(
    (a) => a.estado === 'baja' && !SIN_NOMBRE.test(a.nombre) && coincide(a, consulta),
  );
  return [...alumnos.filter((a) => coincide(a, consulta)), ...enOrden(fuera, nombreCompleto)];
}

type Vacia = Readonly<{
  hayAlumnos: boolean;
  /** The last attempt to hear of the school's students failed. */
  incomunicado: boolean;
  filtrando: boolean;
  buscando: boolean;
  tieneAlumnos: boolean;
}>;

/** Why the list has nothing to show. */
export function textoVacio({ hayAlumnos, incomunicado, filtrando, buscando, tieneAlumnos }: Vacia): string {
  if (!hayAlumnos && incomunicado) return 'Sin conexión: los alumnos se ven con cobertura.';
  if (!hayAlumnos) return 'Todavía no hay alumnos en la autoescuela.';
  if (filtrando) return 'Ningún alumno de ese tipo de permiso. Cambia el filtro con el botón de la derecha.';
  if (buscando) return 'Ningún alumno de la autoescuela coincide con la búsqueda.';
  return tieneAlumnos
    ? 'Ninguno en formación ahora mismo. Los que terminaron, búscalos arriba.'
    : 'Todavía no tienes alumnos asignados. Búscalos arriba o crea uno nuevo.';
}

/** A row of two cards, or what stands between them. */
export type Fila = readonly AlumnoLocal[] | 'mas' | 'aprobados' | 'masAprobados';

export const enParejas = (alumnos: readonly AlumnoLocal[]): Fila[] =>
  Array.from({ length: Math.ceil(alumnos.length / 2) }, (_, i) => alumnos.slice(2 * i, 2 * i + 2));
