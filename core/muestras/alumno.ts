import { ALUMNO_DEMO, CLASES_PAGADAS_DEMO, duenoDemo, idDemo, PROFESOR_DEMO } from '@/core/demo';
import { iso, ymdES } from '@/core/fechas';
import { type MiFichaAlumno, type ProximaClase } from '@/core/miFicha';
import { type ClaseDelAlumno } from '@/core/misDatos';
import { primerNombre } from '@/core/texto';
import { enDia } from './dias';
import { sesionesDemo } from './practicas';

const PROFESOR = 'Profesor Tutorial';

export function fichaAlumnoDemo(): MiFichaAlumno {
  const proxima = (id: string, dias: number, hora: number, reservada: boolean): ProximaClase => ({
    id: idDemo(id),
    inicio: iso(enDia(dias, hora)),
    fin: iso(enDia(dias, hora + 1)),
    profesor: PROFESOR,
    reservada,
  });
  return {
    alumno: {
      id: ALUMNO_DEMO,
      nombre: primerNombre(duenoDemo().nombre) || 'Alumno',
      apellidos: '',
      fecha_fin: null,
      resultado_final: null,
      apto_examen: false,
    },
    autoescuela: 'Autoescuela de ejemplo',
    profesor: PROFESOR,
    profesor_id: PROFESOR_DEMO,
    profesores: [{ id: PROFESOR_DEMO, nombre: PROFESOR, principal: true }],
    proximas: [proxima('a1f11', 1, 17, true), proxima('a1f12', 4, 10, false)],
    clases: { pagadas: CLASES_PAGADAS_DEMO, dadas: sesionesDemo().length },
    examen: { fecha: ymdES(enDia(30, 9)), resultado: 'pendiente', prueba: 'circulacion' },
  };
}

export const clasesAlumnoDemo = (): ClaseDelAlumno[] =>
  sesionesDemo().map(({ id, inicio, fin, metros, habitos, nota, eventos }) => ({
    id,
    inicio: iso(inicio),
    fin: iso(fin ?? inicio),
    metros,
    profesor: PROFESOR,
    para_alumno: nota?.paraAlumno ?? '',
    firmada: true,
    habitos: habitos ?? null,
    eventos: eventos.map((e) => ({
      id: e.id,
      t: iso(e.t),
      lat: e.lat,
      lng: e.lng,
      tipo: e.tipo,
      gravedad: e.gravedad,
      nota: e.nota,
    })),
  }));
