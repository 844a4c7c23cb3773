// What the criteria screen says about the exam as a whole.
import { type Gravedad } from '@/core/registros';
import { config } from '@/device/config';

export const FUENTE = {
  titulo: 'Criterios de calificación de la DGT',
  version: 'marzo 2026',
  url: config.criterios,
} as const;

export const DEFINICIONES: readonly Readonly<{ k: Gravedad; titulo: string; texto: string }>[] = [
  {
    k: 'E',
    titulo: 'Eliminatoria',
    texto:
      'Todo comportamiento que suponga un peligro para la integridad o seguridad propia o de los demás usuarios de la vía. También, en general, el incumplimiento de las señales reguladoras tipificado como infracción grave o muy grave.',
  },
  {
    k: 'D',
    titulo: 'Deficiente',
    texto:
      'Todo comportamiento que obstaculice (impidiendo o dificultando notablemente la circulación de otros usuarios), o que afecte ostensiblemente a las distancias de seguridad, y el incumplimiento de señales que no llegue a eliminatoria.',
  },
  {
    k: 'L',
    titulo: 'Leve',
    texto:
      'Todo incumplimiento de normas que no constituya falta eliminatoria o deficiente, y el manejo incorrecto de los mandos del vehículo (que puede valorarse con mayor gravedad según las circunstancias).',
  },
];

/** What fails a candidate on the road. */
export const BAREMO_NO_APTO: readonly Readonly<{ con: string; letras: string }>[] = [
  { con: '1 eliminatoria', letras: 'E' },
  { con: '2 deficientes', letras: 'DD' },
  { con: '1 deficiente y 5 leves', letras: 'DLLLLL' },
  { con: '10 leves', letras: 'LLLLLLLLLL' },
];

export const NOTA_TIEMPOS =
  'La prueba del permiso B dura un mínimo de 25 minutos de conducción efectiva (30 en total), por vías urbanas e interurbanas donde se presenten al menos el 80% de las incidencias del tráfico.';
