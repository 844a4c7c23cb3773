import { type ExamenDeAgenda } from '@/agenda/modelo/examenes';
import { leerTodas, SIN_COLUMNA } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { nombreCompleto } from '@/records/estado';
import { leerAjustesAgenda } from './ajustes';

type Fila = Omit<ExamenDeAgenda, 'nombre' | 'profesorDelAlumno' | 'minutos'> & {
  alumno: { nombre: string; apellidos: string | null; profesor_id: string | null } | null;
};

const COLUMNAS = 'id,alumno_id,fecha,prueba,profesor_id,resultado,alumno:alumnos(nombre,apellidos,profesor_id)';

/** A school's exams from one day to another, both included; null when they can't be read. */
export async function examenesEntre(escuela: string, desde: string, hasta: string): Promise<ExamenDeAgenda[] | null> {
  const leer = (columnas: string) =>
    leerTodas<Fila>((de, a) =>
      supabase
        .from('examenes')
        .select(columnas)
        .eq('autoescuela_id', escuela)
        .gte('fecha', desde)
        .lte('fecha', hasta)
        .order('fecha')
        .order('id')
        .range(de, a),
    );
  const [respuesta, { examen: minutos }] = await Promise.all([
    leer(`hora,hora_fin,${COLUMNAS}`),
    leerAjustesAgenda(escuela),
  ]);
  // An older server knows no hours. After any other failure they would only seem to be missing.
  const { filas } = respuesta.fallo?.code === SIN_COLUMNA ? await leer(COLUMNAS) : respuesta;
  return (
    filas &&
    filas.map(({ alumno, ...examen }) => ({
      ...examen,
      fecha: examen.fecha.slice(0, 10),
      hora: examen.hora ?? null,
      hora_fin: examen.hora_fin ?? null,
      nombre: alumno ? nombreCompleto(alumno) : 'Alumno',
      profesorDelAlumno: alumno?.profesor_id ?? null,
      minutos,
    }))
  );
}
