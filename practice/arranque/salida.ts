// What is asked before the practice screen opens.
import { grupoDe } from '@/catalogue/permisos';
import { enPlazo } from '@/core/peticiones';
import { type AlumnoLocal, type RutaGuardada } from '@/core/registros';
import { type FaltaUbicacion, quePermisoFalta } from '@/practice/rastreo';
import { listarRutas } from '@/records/rutas';
import { avisar, elegir } from '@/ui/ventanas/peticiones';
import { toast } from '@/ui/ventanas/toast';
import { empezarConFormacionTerminada } from './formacionTerminada';

/** How the class begins: on a saved route, on the closed track, or just so. */
export type Salida = Readonly<{ ruta?: string; pista?: '1' }>;

/** The questions that need a window of their own. */
export type Ventanas = {
  avisarUbicacion: (falta: FaltaUbicacion) => void;
  elegirRuta: (rutas: readonly RutaGuardada[]) => Promise<RutaGuardada | null>;
};

/** A teacher in the car does not wait longer for routes that may not exist. */
const ESPERA_RUTAS = 4000;

/** The school's; null when they can't be had now. */
const rutasGuardadas = () => enPlazo(ESPERA_RUTAS, listarRutas());

/** Null: the teacher gave up, or the class can't be recorded. `preguntado`: about a training that has finished. */
export async function salidaNueva(
  alumno: AlumnoLocal,
  preguntado: boolean,
  ventanas: Ventanas,
): Promise<Salida | null> {
  if (alumno.estado === 'baja') {
    avisar('Alumno de baja', 'Sus datos se conservan, pero ya no se le dan clases.');
    return null;
  }
  if (!preguntado && !(await conformeConSuFormacion(alumno))) return null;
  if (grupoDe(alumno.permiso) !== 'turismo') {
    const sitio = await elegir('¿Dónde es la clase?', [
      ['Calle', 'calle'],
      ['Pista', 'pista'],
    ]);
    if (sitio !== 'calle') return sitio ? { pista: '1' } : null;
  }
  if (!(await hayUbicacion(ventanas))) return null;
  const rutas = await rutasGuardadas();
  if (!rutas?.length) return {};
  const modo = await elegir('¿Cómo empezamos?', [
    ['Ruta nueva', 'nueva'],
    ['Con una ruta guardada', 'guardada'],
  ]);
  if (modo !== 'guardada') return modo ? {} : null;
  return enRuta(rutas, ventanas);
}

/** `ruta`: the id of the one to drive; without it, the teacher chooses. */
export async function salidaEnRuta(alumno: AlumnoLocal, ventanas: Ventanas, ruta?: string): Promise<Salida | null> {
  if (!(await conformeConSuFormacion(alumno)) || !(await hayUbicacion(ventanas))) return null;
  if (ruta) return { ruta };
  const rutas = await rutasGuardadas();
  if (rutas?.length) return enRuta(rutas, ventanas);
  if (!rutas) toast('Sin conexión: las rutas se ven con cobertura.', 'error');
  else {
    avisar(
      'Sin rutas guardadas',
      'Se guardan con la estrella al revisar una práctica, o deslizando una práctica de su historial.',
    );
  }
  return null;
}

const conformeConSuFormacion = async ({ fechaFin }: AlumnoLocal) => !fechaFin || empezarConFormacionTerminada();

async function hayUbicacion({ avisarUbicacion }: Ventanas): Promise<boolean> {
  const falta = await quePermisoFalta();
  if (falta) avisarUbicacion(falta);
  return !falta;
}

async function enRuta(rutas: readonly RutaGuardada[], { elegirRuta }: Ventanas): Promise<Salida | null> {
  const ruta = await elegirRuta(rutas);
  return ruta && { ruta: ruta.id };
}
