import { type Paso } from '@/tour/paso';

const DE_EJEMPLO = 'Lo verás con una autoescuela de ejemplo.';

const COMUN: readonly Paso[] = [
  {
    en: 'profesores',
    zona: 'jefe.profesores',
    icono: 'person.2',
    titulo: 'Tus profesores',
    texto:
      'Quién está en clase ahora, cuántos alumnos lleva cada uno, sus clases de hoy y la última que dio. Toca uno para ver más.',
  },
  {
    en: 'profesores',
    zona: 'jefe.alta',
    icono: 'person.badge.plus',
    titulo: 'Dar de alta un profesor',
    texto: 'Con el botón + le creas la cuenta. Te damos un usuario y una contraseña provisional para que entre.',
  },
  {
    en: 'profesores',
    zona: 'jefe.oficina',
    icono: 'building.2',
    titulo: 'La oficina',
    texto: 'La cuenta con la que trabaja la oficina y la última vez que entró.',
  },
  {
    en: 'profesor',
    zona: 'jefe.secciones',
    icono: 'person.crop.circle',
    titulo: 'Un profesor por dentro',
    texto: 'En «Agenda» están las clases que ha dado. En «Perfil», sus datos y su acceso.',
  },
  {
    en: 'profesor',
    zona: 'jefe.agenda',
    icono: 'calendar',
    titulo: 'Su agenda',
    texto:
      'Cuántas clases, horas y kilómetros ha hecho en el año, el mes o el día. Las faltas de sus alumnos no salen aquí.',
  },
  {
    en: 'vehiculos',
    zona: 'jefe.coche',
    icono: 'car',
    titulo: 'Tu flota',
    texto:
      'De cada vehículo, los kilómetros, la ITV, el seguro y las clases de la semana. En naranja, lo que caduca en menos de un mes; en rojo, lo que ya ha caducado.',
  },
  {
    en: 'vehiculos',
    zona: 'jefe.cocheNuevo',
    icono: 'plus',
    titulo: 'Añadir un vehículo',
    texto: 'Toca + y escribe su matrícula. Los demás datos puedes ponerlos después.',
  },
];

export const gestionConClases: readonly Paso[] = [
  {
    icono: 'square.grid.2x2',
    titulo: 'Gestión',
    texto: `Tu agenda y la de todos, los profesores y los coches. Lo de cada alumno está en su ficha. ${DE_EJEMPLO}`,
  },
  {
    zona: 'escuela.bloques',
    icono: 'square.grid.2x2',
    titulo: 'Agendas, profesores y flota',
    texto:
      'Toca un bloque para abrirlo. En tu autoescuela verás además el de tu agenda. Si algo pide atención, como una ITV que caduca pronto, sale en su bloque.',
  },
  ...COMUN,
];

export const gestion: readonly Paso[] = [
  {
    icono: 'square.grid.2x2',
    titulo: 'Gestión',
    texto: `La agenda de todos, los profesores y los coches. ${DE_EJEMPLO}`,
  },
  {
    zona: 'escuela.bloques',
    icono: 'square.grid.2x2',
    titulo: 'Agenda, profesores y flota',
    texto: 'Toca un bloque para abrirlo. Si algo pide atención, como una ITV que caduca pronto, sale en su bloque.',
  },
  ...COMUN,
];

export const analisis: readonly Paso[] = [
  {
    icono: 'chart.bar',
    titulo: 'Análisis',
    texto: `Qué pasa ahora en la autoescuela y cómo van el día, la semana y las cifras. ${DE_EJEMPLO}`,
  },
  {
    zona: 'escuela.bloques',
    icono: 'chart.bar',
    titulo: 'Rendimiento y estadísticas',
    texto:
      'En «Rendimiento», lo que ha hecho cada profesor este mes, en tres meses o en el año. En «Estadísticas», las cifras de la autoescuela.',
  },
  {
    zona: 'escuela.ahora',
    icono: 'car',
    titulo: 'Ahora mismo',
    texto: 'Los profesores que están en clase en este momento, con quién y desde qué hora.',
  },
  {
    zona: 'escuela.hoy',
    icono: 'clock',
    titulo: 'Hoy',
    texto: 'Cuántas de sus clases de hoy ha dado ya cada profesor y a qué hora tiene la próxima.',
  },
  {
    zona: 'escuela.semana',
    icono: 'calendar',
    titulo: 'La semana',
    texto:
      'Las clases de cada día, con el fin de semana en un tono más claro. Toca un día para ver las suyas. Las flechas llevan a otras semanas.',
  },
  {
    en: 'estadisticas',
    zona: 'jefe.estadisticas',
    icono: 'chart.bar',
    titulo: 'Estadísticas',
    texto:
      'Los alumnos activos, los que están listos para el examen y los aprobados. Más abajo, las clases y los profesores.',
  },
];

export const criterios: readonly Paso[] = [
  {
    icono: 'list.bullet.clipboard',
    titulo: 'Criterios',
    texto:
      'Cómo califica el examinador cada falta, según la DGT. El verde es leve, el naranja deficiente y el rojo eliminatoria.',
  },
  {
    zona: 'criterios.pestanas',
    icono: 'list.bullet',
    titulo: 'Faltas, hábitos y baremo',
    texto:
      'Elige qué consultar. El baremo dice cuándo se suspende: con 1 eliminatoria, con 2 deficientes, con 1 deficiente y 5 leves o con 10 leves.',
  },
  {
    zona: 'criterios.buscador',
    icono: 'magnifyingglass',
    titulo: 'Buscar',
    texto: 'Escribe una palabra, como «stop» o «glorieta», para encontrar una falta.',
  },
];
