import { CIFRADO, type Paso } from '@/tour/paso';

export const alumnos: readonly Paso[] = [
  {
    icono: 'person.2',
    titulo: 'Alumnos',
    texto:
      'Aquí tienes a tus alumnos y empiezas sus prácticas. Te enseñamos una completa con «Alumno Tutorial», que es de ejemplo. No se guarda nada.',
  },
  {
    zona: 'alumnos.portada',
    icono: 'graduationcap',
    titulo: 'De un vistazo',
    texto: 'Cuántos alumnos están en formación y, en verde, cuántos están listos para el examen.',
  },
  {
    zona: 'alumnos.buscador',
    icono: 'magnifyingglass',
    titulo: 'Buscar',
    texto: 'Escribe un nombre y sale cualquier alumno de la autoescuela, también los de tus compañeros.',
  },
  {
    zona: 'alumnos.tarjeta',
    icono: 'person.text.rectangle',
    titulo: 'Cada alumno',
    texto:
      'Su permiso y las clases que lleva de las contratadas, con una barra que se va llenando. Si pone «Listo», puede ir al examen. Toca la tarjeta para abrir su ficha.',
  },
  {
    zona: 'alumnos.nuevo',
    icono: 'plus',
    titulo: 'Nuevo alumno',
    texto: 'Toca + para darlo de alta. Bastan su nombre y su primer apellido.',
  },
  {
    zona: 'alumnos.clases',
    icono: 'line.3.horizontal',
    titulo: 'Tus clases',
    texto:
      'Aquí preparas los hábitos que repasas al cerrar una clase: oculta los que no uses, añade los tuyos y mantén pulsado uno para moverlo. También están tu firma, los criterios del examen y el aspecto del mapa y de las faltas.',
  },
  {
    en: 'ficha',
    zona: 'alumno.resumen',
    icono: 'person.crop.circle',
    titulo: 'La ficha del alumno',
    texto:
      'Arriba, lo principal: su permiso, las clases que lleva y el tiempo que ha pasado al volante. Esta ficha es de ejemplo.',
  },
  {
    en: 'ficha',
    zona: 'alumno.iniciar',
    icono: 'steeringwheel',
    titulo: 'Iniciar práctica',
    texto: 'Con este botón empieza una clase. Vamos a ver una de principio a fin.',
  },
  {
    en: 'practica',
    demo: 'antes',
    zona: 'demo.antes',
    icono: 'gauge',
    titulo: '1. Antes de empezar',
    texto:
      'Comprueba el coche y el cuentakilómetros, que van a la ficha DGT. Si quieres, pon cuánto dura la clase, 240 minutos como mucho, y te avisamos 5 antes. Abajo tienes la nota de la última clase.',
  },
  {
    en: 'practica',
    demo: 'durante',
    zona: 'demo.reloj',
    icono: 'timer',
    titulo: '2. Durante la clase',
    texto:
      'La ruta se graba también con el móvil bloqueado. Aquí ves el tiempo que queda (o el que llevas, si no pusiste aviso), los kilómetros y las faltas.',
  },
  {
    en: 'practica',
    demo: 'durante',
    zona: 'demo.mandos',
    icono: 'mic',
    titulo: 'Mapa, tarjetas o voz',
    texto:
      'Apunta las faltas con el botón grande, con una tarjeta para cada tipo o con la voz, diciendo «falta» y lo que ha pasado. Lo que dices no se graba ni se guarda.',
  },
  {
    en: 'practica',
    demo: 'durante',
    zona: 'demo.gravedades',
    icono: 'exclamationmark.triangle',
    titulo: 'Apuntar una falta',
    texto:
      'Un toque y la falta queda en el mapa, donde ha ocurrido. Di cuál ha sido o déjalo para luego: la pregunta se cierra sola a los 10 segundos. Sin GPS, se coloca cuando vuelve la señal.',
  },
  {
    en: 'practica',
    demo: 'durante',
    zona: 'demo.terminar',
    icono: 'signature',
    titulo: '3. Firma el alumno',
    texto:
      'Cuando toques «Terminar práctica» te pediremos que lo confirmes. Luego el alumno ve por cuántas clases cuenta y firma con el dedo.',
  },
  {
    en: 'revision',
    zona: 'revision.resumen',
    icono: 'mappin.and.ellipse',
    titulo: '4. La revisión',
    texto:
      'La clase en cifras y, debajo, su ruta en el mapa con las faltas. Si se te pasó alguna, toca la ruta donde fue. Si una está mal colocada, arrástrala.',
  },
  {
    en: 'revision',
    zona: 'revision.faltas',
    icono: 'exclamationmark.triangle',
    titulo: 'Completar las faltas',
    texto:
      'Aquí dices cuál fue cada una, y puedes cambiarlo cuando quieras. En el mapa, las leves son verdes; las deficientes, amarillas; las eliminatorias, rojas, y las que no tienen gravedad, azules.',
  },
  {
    en: 'revision',
    zona: 'revision.habitos',
    icono: 'arrow.triangle.2.circlepath',
    titulo: 'Hábitos',
    texto:
      'Enciende los que el alumno tiene que corregir y apágalos cuando ya lo haga bien. La clase siguiente empieza con los que dejes encendidos. La lista es la tuya, en tu orden.',
  },
  {
    en: 'revision',
    zona: 'revision.notas',
    icono: 'note.text',
    titulo: 'Las dos notas',
    texto: 'La nota para el alumno la lee él en su app y sale en su ficha DGT. La interna solo la ven los profesores.',
  },
  {
    en: 'revision',
    zona: 'revision.cerrar',
    icono: 'checkmark.circle.fill',
    titulo: 'Cerrar la práctica',
    texto: 'Cuando esté todo, ciérrala. Si falta alguna firma, este botón te lleva a ella.',
  },
  {
    en: 'firma',
    zona: 'firma.firmada',
    icono: 'checkmark.seal',
    titulo: '5. Firmas tú',
    texto:
      'Antes de firmar pones el ejercicio y los kilómetros finales, que te proponemos según el GPS. Con las dos firmas, como aquí, la clase queda cerrada.',
  },
  {
    en: 'ficha',
    zona: 'alumno.menu',
    icono: 'ellipsis',
    titulo: 'Todo lo del alumno',
    texto:
      'En este menú están sus datos, sus clases, sus exámenes, las notas, la ficha DGT y las rutas guardadas. Si diriges la autoescuela, también puedes darle la app.',
  },
  {
    en: 'notas',
    zona: 'notas.primera',
    icono: 'note.text',
    titulo: 'Notas',
    texto: 'Las notas de todas sus prácticas, con la más reciente arriba. Toca una para abrir su práctica.',
  },
  {
    en: 'ficha',
    zona: 'alumno.apto',
    icono: 'checkmark.seal',
    titulo: 'Listo para el examen',
    texto: 'Cuando lo veas preparado, toca «Listo para el examen». Si cambias de idea, toca «En formación».',
  },
  {
    en: 'ficha',
    zona: 'alumno.zonas',
    icono: 'map',
    titulo: 'Zonas recorridas',
    texto: 'Todas las rutas que ha hecho, en un solo mapa. Tócalo para verlo en grande.',
  },
  {
    en: 'ficha',
    zona: 'alumno.historial',
    icono: 'clock.arrow.circlepath',
    titulo: 'Historial',
    texto:
      'Todas sus prácticas. Toca una para repasarla. Deslízala para guardar su ruta o, mientras no esté firmada, para eliminar la práctica.',
  },
];

export const agenda: readonly Paso[] = [
  {
    icono: 'calendar',
    titulo: 'Agenda',
    texto: 'Tus clases, día a día. Ahora verás tres de ejemplo, con «Alumno Tutorial».',
  },
  {
    zona: 'agenda.vista',
    icono: 'calendar',
    titulo: 'Día o mes',
    texto: 'Mira un día o el mes entero. En el mes, los puntos marcan los días con clases y los días con examen.',
  },
  {
    zona: 'agenda.semana',
    icono: 'arrow.left.arrow.right',
    titulo: 'Cambiar de día',
    texto: 'Toca un día para verlo. Las flechas llevan a la semana anterior y a la siguiente.',
  },
  {
    zona: 'agenda.proxima',
    icono: 'clock',
    titulo: 'Tu próxima clase',
    texto: 'Lo siguiente que tienes hoy, sea clase o examen. Cuando no queda nada, aquí ves cómo ha ido el día.',
  },
  {
    zona: 'agenda.pendiente',
    icono: 'play.circle',
    titulo: 'Empezar una clase',
    texto: 'Con «Iniciar» empieza la práctica de esa hora. Los exámenes de tus alumnos salen entre las clases.',
  },
  {
    zona: 'agenda.noVino',
    icono: 'person.crop.circle.badge.xmark',
    titulo: 'Si no viene o no se da',
    texto:
      'Desliza una clase si el alumno no vino o para anularla: no se le descuenta. Si puedes cambiar tu agenda, mantén pulsada la clase para ver más opciones y toca + para poner otra.',
  },
  {
    zona: 'agenda.hecha',
    icono: 'checkmark.circle.fill',
    titulo: 'Clases hechas',
    texto: 'Las que has dado dicen «Hecha»; la que estás dando, «En curso». Toca una hecha para repasarla.',
  },
];

export const chat: readonly Paso[] = [
  {
    icono: 'bubble.left.and.bubble.right',
    titulo: 'Chat',
    texto: `Escribe a cualquier alumno que tenga la app de Velmora. ${CIFRADO}`,
  },
  {
    zona: 'chat.lista',
    icono: 'person.2',
    titulo: 'Tus conversaciones',
    texto: 'Tus alumnos con la app y cuántos mensajes de cada uno te quedan por leer. El primero es de ejemplo.',
  },
  {
    en: 'conversacion',
    zona: 'chat.cifrado',
    icono: 'lock',
    titulo: 'Mensajes privados',
    texto:
      'Nadie más puede leer la conversación: ni la autoescuela ni Velmora. Toca este aviso para comprobarlo en persona con tu alumno.',
  },
  {
    en: 'conversacion',
    zona: 'chat.escribir',
    icono: 'paperplane',
    titulo: 'Escribir',
    texto: 'Escribe aquí y toca la flecha para enviar. Cuando tu alumno lo haya visto, pondrá «leído».',
  },
  {
    en: 'conversacion',
    zona: 'chat.ubicacion',
    icono: 'mappin.and.ellipse',
    titulo: 'Mandar tu ubicación',
    texto: 'Para quedar, este botón envía dónde estás ahora. Antes te pedimos que lo confirmes.',
  },
];

export const rutas: readonly Paso[] = [
  {
    icono: 'map',
    titulo: 'Rutas',
    texto:
      'Guarda un recorrido y repítelo con cualquier alumno. Al revisar una práctica, toca la estrella y su ruta aparece aquí, sin datos del alumno.',
  },
  {
    zona: 'rutas.lista',
    icono: 'star',
    titulo: 'Rutas guardadas',
    texto:
      'Las de toda la autoescuela; la primera es de ejemplo. Mantén pulsada una tuya para cambiarle el nombre o borrarla.',
  },
  {
    ruta: true,
    zona: 'rutas.iniciar',
    icono: 'steeringwheel',
    titulo: 'Practicar una ruta',
    texto:
      'Al abrir una ruta la ves en el mapa. Con este botón eliges un alumno y empiezas con él una práctica que la sigue.',
  },
];
