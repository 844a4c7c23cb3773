import { type ExamenDeAgenda } from '@/agenda/modelo/examenes';
import { type Consulta, leerTodas, SIN_COLUMNA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { nombreCompleto } from '@/records/estado';
import { conLosDeAntes } from '@/records/partida';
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
    leer(() => supabase.from('examenes').select(`hora,hora_fin,sin_profesor,${COLUMNAS}` as const)),
    leerAjustesAgenda(escuela),
  ]);
  // An older server knows no hours. After any other failure they would only seem to be missing.
  const { filas } = respuesta.fallo?.code === SIN_COLUMNA ? await leer(() => supabase.from('examenes').select(COLUMNAS)) : respuesta;
  if (!filas) return null;
  const conocidos = filas.flatMap(({ alumno_id, alumno }) => (alumno ? [[alumno_id, nombreCompleto(alumno)]] : []));
  const nombres = await conLosDeAntes(
    Object.fromEntries(conocidos),
    filas.map(({ alumno_id }) => alumno_id),
  );
  return filas.map(({ alumno, ...examen }) => ({
    hora: null,
    hora_fin: null,
    ...examen,
    fecha: examen.fecha.slice(0, 10),
    nombre: nombres[examen.alumno_id] ?? 'Alumno',
    profesorDelAlumno: alumno?.profesor_id ?? null,
    minutos,
  }));
}
