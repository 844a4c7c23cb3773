// The guided tour leads through screens that are empty on a fresh account. Meanwhile they show one fixed sample world
// in place of the user's own data. Here are its switch, its ids and its owner; the records come with the tour.
import { crearEmisor, useEmisor } from './emisor';
import { type Muestras } from './muestras/muestras';

export type EstadoDemo = Readonly<{
  /** The sample records, while they stand in for the user's own data. */
  muestras: Muestras | null;
  /** The tour is at a step that wants the sample route open. */
  rutaAbierta: boolean;
  /** The tour is at a step that wants the day's first slot chosen. */
  huecoElegido: boolean;
}>;

let estado: EstadoDemo = { muestras: null, rutaAbierta: false, huecoElegido: false };
let ultimas: Muestras | null = null;
const cambio = crearEmisor();

/** The same object until the switch changes. */
export const estadoDemo = (): EstadoDemo => estado;
export const escucharDemo = cambio.suscribir;
export const useDemo = (): EstadoDemo => useEmisor(cambio, estadoDemo);

export function fijarDemo(cambios: Partial<EstadoDemo>): void {
  const nuevo = { ...estado, ...cambios };
  const { muestras, rutaAbierta, huecoElegido } = estado;
  if (nuevo.muestras === muestras && nuevo.rutaAbierta === rutaAbierta && nuevo.huecoElegido === huecoElegido) return;
  estado = nuevo;
  ultimas = nuevo.muestras ?? ultimas;
  cambio.emitir();
}

/** For a record asked for by its id: screens of the tour are still closing when it puts the samples away. */
export const ultimasMuestras = (): Muestras | null => ultimas;

/** What the mock of the practice screen shows: the start dialog, or a class going on. */
export type FaseDemo = 'antes' | 'durante';

let fase: FaseDemo = 'antes';
export const faseDemo = crearEmisor<FaseDemo>();
faseDemo.suscribir((nueva) => {
  fase = nueva;
});
export const faseDemoActual = (): FaseDemo => fase;

/** Who takes the tour: the sample practices are this teacher's. `firma` as in `FirmaClase`. */
export type DuenoDemo = Readonly<{ id: string; nombre: string; firma?: string | null }>;

let dueno: DuenoDemo = { id: '', nombre: 'Tu nombre' };
export const duenoDemo = (): DuenoDemo => dueno;
export function fijarDuenoDemo(id: string, nombre: string, firma?: string | null): void {
  dueno = { id, nombre, firma };
}

const PREFIJO = '7d7d0000-';
/** A sample id from its last twelve digits. */
export const idDemo = (final: string | number): string => `${PREFIJO}0000-4000-8000-${String(final).padStart(12, '0')}`;
export const esIdDemo = (id: unknown): boolean => typeof id === 'string' && id.startsWith(PREFIJO);

export const ALUMNO_DEMO = idDemo('a1a01');
/** The recent one of the two sample practices. */
export const SESION_DEMO = idDemo('a1b02');
export const SESION_ANTERIOR_DEMO = idDemo('a1b01');
export const FRANJA_HECHA = idDemo('a1d01');
export const FRANJA_NO_VINO = idDemo('a1d02');
export const FRANJA_PENDIENTE = idDemo('a1d03');
export const RUTA_DEMO = idDemo('a1e01');
export const PROFESOR_DEMO = idDemo('a1f01');
export const ESCUELA_DEMO = idDemo('a2a01');

/** Classes that the sample student has paid for. */
export const CLASES_PAGADAS_DEMO = 10;

const GUARDADAS = new Set([ALUMNO_DEMO, SESION_DEMO, SESION_ANTERIOR_DEMO]);

/** The sample student and practices, which the repository answers for and never stores. */
export const esDemo = (id: string): boolean => GUARDADAS.has(id);
