import { todas } from '@/core/peticiones';
import { supabase } from '@/core/supabase';
import { enOrden } from '@/core/texto';
import { nombreCompleto } from '@/records/estado';
import { type AjustesAgenda, leerAjustesAgenda } from './ajustes';

export type AlumnoElegible = Readonly<{
  id: string;
  nombre: string;
  /** Of the teacher whose agenda it is. */
  mio: boolean;
  sinProfesor: boolean;
}>;

/** What the tools that write into an agenda offer. */
export type OpcionesDeAgenda = Readonly<{ alumnos: readonly AlumnoElegible[] }> & Omit<AjustesAgenda, 'examen'>;

/** The teacher's own students come first. Null when the students can't be read. */
export async function opcionesPropia(escuela: string, profesor: string): Promise<OpcionesDeAgenda | null> {
  const [filas, { duraciones, defecto, margen }] = await Promise.all([
    todas((de, a) =>
      supabase
        .from('alumnos')
        .select('id,nombre,apellidos,profesor_id')
        .eq('autoescuela_id', escuela)
        .eq('estado', 'activo')
        .is('fecha_fin', null)
        .order('id')
        .range(de, a),
    ),
    leerAjustesAgenda(escuela),
  ]);
  if (!filas) return null;
  const alumnos = enOrden(
    filas.map((fila) => ({
      id: fila.id,
      nombre: nombreCompleto(fila),
      mio: fila.profesor_id === profesor,
      sinProfesor: !fila.profesor_id,
    })),
    ({ nombre }) => nombre,
  );
  return { alumnos: [...alumnos].sort((a, b) => Number(b.mio) - Number(a.mio)), duraciones, defecto, margen };
}
