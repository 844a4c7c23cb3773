import { type ExamenDeAgenda } from '@/agenda/modelo/examenes';
import { type Consulta, leerTodas, SIN_COLUMNA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { nombreCompleto } from '@/records/estado';
import { leerAjustesAgenda } from './ajustes';

const COLUMNAS = 'id,alumno_id,fecha,prueba,profesor_id,resultado,alumno:alumnos(nombre,apellidos,profesor_id)';

/** A school's exams from one day to another, both included; null when they can't be read. */
export async function examenesEntre(escuela: string, desde: string, hasta: string): Promise<ExamenDeAgenda[] | null> {
  const leer = <T>(pedir: () => Consulta<T>) =>
    leerTodas<T>((de, a) =>
      pedir()
        .eq('autoescuela_id', escuela)
        .gte('fecha', desde)
        .lte('fecha', hasta)
        .order('fecha')
        .order('id')
        .range(de, a),
    );
  const [respuesta, { examen: minutos }] = await Promise.all([
    leer(() => supabase.from('examenes').select(`hora,hora_fin,${COLUMNAS}` as const)),
    leerAjustesAgenda(escuela),
  ]);
  // An older server knows no hours. After any other failure they would only seem to be missing.
  const { filas } = respuesta.fallo?.code === SIN_COLUMNA ? await leer(() => supabase.from('examenes').select(COLUMNAS)) : respuesta;
  return (
    filas &&
    filas.map(({ alumno, ...examen }) => ({
      hora: null,
      hora_fin: null,
      ...examen,
      fecha: examen.fecha.slice(0, 10),
      nombre: alumno ? nombreCompleto(alumno) : 'Alumno',
      profesorDelAlumno: alumno?.profesor_id ?? null,
      minutos,
    }))
  );
}
