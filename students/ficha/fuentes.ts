// Where the record sheet's data come from. School and teacher hardly ever change: the phone remembers them.
import { escribirJSON, leerJSON } from '@/core/kv';
import { type AlumnoLocal, type SesionLocal } from '@/core/registros';
import { supabase } from '@/core/supabase';
import { type Examen } from '@/records/convocatorias';
import { falloDe } from '@/records/fallo';
import { type CertificadoFicha, type DatosFicha, datosFicha, type EscuelaFicha, type ProfesorFicha } from './datos';

const CLAVE_ESCUELA = 'ficha:escuela';
const claveProfesor = (id: string) => `ficha:profesor:${id}`;

export const escuelaGuardada = () => leerJSON<EscuelaFicha | null>(CLAVE_ESCUELA, null);
export const profesorGuardado = (id: string) => leerJSON<ProfesorFicha | null>(claveProfesor(id), null);

type FilaEscuela = { nombre: string; ajustes: { ficha?: Omit<EscuelaFicha, 'nombre'> } | null };

const pedirEscuela = (id: string) =>
  supabase.from('autoescuelas').select('nombre,ajustes').eq('id', id).maybeSingle<FilaEscuela>();

const pedirProfesor = (id: string) => supabase.rpc('profesor_para_ficha', { p_id: id }).maybeSingle<ProfesorFicha>();

const aEscuela = ({ nombre, ajustes }: FilaEscuela): EscuelaFicha => ({ ...ajustes?.ficha, nombre });

export async function cargarEscuela(id: string): Promise<EscuelaFicha | null> {
  const { data } = await pedirEscuela(id);
  const escuela = data && aEscuela(data);
  if (escuela) escribirJSON(CLAVE_ESCUELA, escuela);
  return escuela;
}

export async function cargarProfesor(id: string): Promise<ProfesorFicha | null> {
  const { data } = await pedirProfesor(id);
  if (data) escribirJSON(claveProfesor(id), data);
  return data;
}

type Hoja = Readonly<{
  alumno: AlumnoLocal;
  clases: readonly SesionLocal[];
  /** Ids of the school, and of the teacher whom the sheet names. */
  escuela: string;
  profesor: string;
}>;

/** All that the sheet prints, as the server has it now; or why it can't be had. Half of it would be a false record. */
export async function reunirDatos({ alumno, clases, escuela, profesor }: Hoja): Promise<DatosFicha | string> {
  const [deEscuela, deProfesor, certificado, examenes] = await Promise.all([
    pedirEscuela(escuela),
    pedirProfesor(profesor),
    supabase
      .from('certificados')
      .select('en,lugar,firma,firma_profesor')
      .eq('alumno_id', alumno.id)
      .maybeSingle<CertificadoFicha>(),
    supabase
      .from('examenes')
      .select('fecha,resultado,prueba')
      .eq('alumno_id', alumno.id)
      .overrideTypes<Pick<Examen, 'fecha' | 'resultado' | 'prueba'>[], { merge: false }>(),
  ]);
  const fallo = falloDe(deEscuela) ?? falloDe(deProfesor) ?? falloDe(certificado) ?? falloDe(examenes);
  if (fallo !== null) return fallo;
  return datosFicha({
    alumno,
    clases,
    escuela: deEscuela.data && aEscuela(deEscuela.data),
    profesor: deProfesor.data,
    certificado: certificado.data,
    examenes: examenes.data ?? [],
  });
}
