// The sample world of the guided tour. Nobody else needs it, so the tour brings it along and hands it to the switch in
// `core/demo`, where the screens find it.
import { agendaDemo, diaDemo, huecosDemo, pulsoDemo, semanaDemo } from './agenda';
import { clasesAlumnoDemo, fichaAlumnoDemo } from './alumno';
import { conversacionDemo, mensajesAlumnoDemo, mensajesDemo } from './chat';
import { oficinaDemo, panelDemo, vehiculosDemo } from './escuela';
import { alumnoDemo, rutaClaseDemo, sesionDemo, sesionesDemo } from './practicas';
import { rutaDemo, rutaPracticaDemo } from './rutas';

export const muestras = {
  agendaDemo,
  alumnoDemo,
  clasesAlumnoDemo,
  conversacionDemo,
  diaDemo,
  fichaAlumnoDemo,
  huecosDemo,
  mensajesAlumnoDemo,
  mensajesDemo,
  oficinaDemo,
  panelDemo,
  pulsoDemo,
  rutaClaseDemo,
  rutaDemo,
  rutaPracticaDemo,
  semanaDemo,
  sesionDemo,
  sesionesDemo,
  vehiculosDemo,
};

export type Muestras = typeof muestras;
