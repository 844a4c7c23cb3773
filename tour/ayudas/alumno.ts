import { CIFRADO, type Paso } from '@/tour/paso';

export const inicio: readonly Paso[] = [
  {
    icono: 'house',
    titulo: 'Inicio',
    texto: 'Cuándo es tu próxima clase y cómo vas. Te lo enseñamos con clases de ejemplo.',
  },
  {
    zona: 'inicio.proxima',
    icono: 'calendar',
    titulo: 'Tu próxima clase',
    texto: 'El día, la hora y con qué profesor.',
  },
  {
    zona: 'inicio.estado',
    icono: 'checkmark.seal',
    titulo: 'Cómo vas',
    texto: 'En cuál de los tres pasos estás. Que estás listo para el examen lo marca tu profesor.',
  },
  {
    zona: 'inicio.clases',
    icono: 'gauge',
    titulo: 'Tus clases',
    texto: 'Las clases que llevas de las contratadas y el tiempo que has pasado al volante.',
  },
  {
    zona: 'inicio.nota',
    icono: 'text.bubble',
    titulo: 'Lo que te dice tu profesor',
    texto: 'Su último consejo. Tócalo para ver la clase.',
  },
  {
    zona: 'inicio.faltas',
    icono: 'chart.bar',
    titulo: 'Faltas por clase',
    texto: 'Cuántas faltas leves, deficientes y eliminatorias tuviste en cada clase. Toca una para verla.',
  },
  {
    zona: 'inicio.mejorar',
    icono: 'target',
    titulo: 'En qué mejorar',
    texto: 'Lo que más se repite en tus clases, con lo más grave primero.',
  },
  {
    zona: 'inicio.corregido',
    icono: 'checkmark.circle.fill',
    titulo: 'Ya lo has corregido',
    texto: 'Lo que antes hacías mal y ya haces bien.',
  },
];

export const clases: readonly Paso[] = [
  {
    icono: 'map',
    titulo: 'Tus clases',
    texto: 'Las que vienen y las que ya has hecho. Las que ves ahora son de ejemplo.',
  },
  {
    zona: 'clases.proximas',
    icono: 'calendar',
    titulo: 'Próximas',
    texto: 'Toca una clase para añadirla a tu calendario. Las que has reservado tú las puedes anular aquí, con tiempo.',
  },
  {
    zona: 'clases.hechas',
    icono: 'checkmark.circle.fill',
    titulo: 'Hechas',
    texto: 'Cada clase con sus faltas y lo que duró. Toca una para verla entera.',
  },
  {
    en: 'claseAlumno',
    zona: 'clase.mapa',
    icono: 'map',
    titulo: 'El recorrido',
    texto: 'Por dónde fuiste y dónde ocurrió cada falta. Toca el mapa para verlo en grande.',
  },
  {
    en: 'claseAlumno',
    zona: 'clase.nota',
    icono: 'text.bubble',
    titulo: 'Lo que te dice tu profesor',
    texto: 'El consejo que te escribió después de esta clase.',
  },
  {
    en: 'claseAlumno',
    zona: 'clase.faltas',
    icono: 'exclamationmark.triangle',
    titulo: 'Tus faltas',
    texto: 'Qué fue cada una, su gravedad y la hora. Toca una para verla en el mapa.',
  },
  {
    en: 'claseAlumno',
    zona: 'clase.habitos',
    icono: 'arrow.triangle.2.circlepath',
    titulo: 'Hábitos',
    texto: 'Los que aún tienes que corregir y, tachados, los que ya has superado.',
  },
];

export const reservar: readonly Paso[] = [
  {
    icono: 'calendar.badge.plus',
    titulo: 'Reservar',
    texto:
      'Reserva tus clases sin llamar a la autoescuela. Las horas que ves ahora son de ejemplo: no se reserva nada.',
  },
  {
    zona: 'reservar.profesor',
    icono: 'person.crop.circle',
    titulo: 'Tu profesor',
    texto: 'Las horas libres son las suyas. Si tienes varios profesores, aquí eliges uno.',
  },
  {
    zona: 'reservar.calendario',
    icono: 'calendar',
    titulo: 'Elige el día',
    texto:
      'Los días con una raya tienen horas libres. Si es verde, tres o más; si es amarilla, dos; si es naranja, una.',
  },
  {
    zona: 'reservar.horas',
    icono: 'clock',
    titulo: 'Elige la hora',
    texto: 'Las horas libres de ese día. Toca la que te venga bien.',
  },
  {
    hueco: true,
    zona: 'reservar.confirmar',
    icono: 'checkmark.circle.fill',
    titulo: 'Reserva',
    texto: 'La clase que has elegido. Toca «Reservar» y confírmala.',
  },
  {
    zona: 'reservar.reglas',
    icono: 'info.circle',
    titulo: 'Las normas',
    texto:
      'Las pone tu autoescuela: con cuánta antelación se reserva, cuántas clases a la vez y hasta cuándo se anulan.',
  },
];

export const mensajes: readonly Paso[] = [
  {
    icono: 'bubble.left.and.bubble.right',
    titulo: 'Mensajes',
    texto: `Habla con tu profesor. ${CIFRADO} Esta conversación es de ejemplo.`,
  },
  {
    zona: 'chat.cifrado',
    icono: 'lock',
    titulo: 'Mensajes privados',
    texto:
      'Nadie más puede leer la conversación: ni la autoescuela ni Velmora. Toca este aviso para comprobarlo en persona con tu profesor.',
  },
  {
    zona: 'chat.escribir',
    icono: 'paperplane',
    titulo: 'Escribir',
    texto: 'Escribe aquí y toca la flecha para enviar. Cuando tu profesor lo haya visto, pondrá «leído».',
  },
  {
    zona: 'chat.ubicacion',
    icono: 'mappin.and.ellipse',
    titulo: 'Mandar tu ubicación',
    texto: 'Para quedar, este botón envía a tu profesor dónde estás ahora. Antes te pedimos que lo confirmes.',
  },
];
