// Every screen that nobody starts with. In a browser they come as one piece, after the first screen: several pieces
// would have modules in common, and the bundler puts those back into the start.
export { Criterios } from '@/catalogue/consulta/Criterios';
export { ChatAlDia } from '@/messaging/ChatAlDia';
export { ConversacionAlumno } from '@/messaging/conversacion/ConversacionAlumno';
export { ConversacionProfesor } from '@/messaging/conversacion/ConversacionProfesor';
export { Mensajes } from '@/messaging/lista/Mensajes';
export { MensajesAlumno } from '@/messaging/lista/MensajesAlumno';
export { Practica } from '@/practice/Practica';
export { FirmarClase } from '@/review/firma/FirmarClase';
export { TusHabitos } from '@/review/habitos/TusHabitos';
export { Resumen } from '@/review/resumen/Resumen';
export { Favoritos } from '@/review/rutas/Favoritos';
export { FichaAlumno } from '@/students/alumno/FichaAlumno';
export { ClasesAlumno } from '@/students/clases/ClasesAlumno';
export { Convocatoria } from '@/students/examen/Convocatoria';
export { ExamenesAlumno } from '@/students/examen/ExamenesAlumno';
export { FichaDGT } from '@/students/ficha/FichaDGT';
export { EditarAlumno } from '@/students/formulario/EditarAlumno';
export { NuevoAlumno } from '@/students/formulario/NuevoAlumno';
export { NotasAlumno } from '@/students/notas/NotasAlumno';
export { CambiarContrasena } from './CambiarContrasena';
export { Feedback } from './perfil/Feedback';
export { MapaEIconos } from './perfil/MapaEIconos';
export { TuFirma } from './perfil/TuFirma';
