import { type Cliente } from '@/core/base';
import { fechaCortaES } from '@/core/fechas';
import { comoFallo, esRechazo, type Fallo, type Respuesta } from '@/core/peticiones';
import { type NotaClase, type SesionLocal } from '@/core/registros';
import { completar, type Repo } from '@/core/repo';
import { juntarTrazas } from '@/core/traza';
import { type OpCola } from './cola';
import { alumnoAFila, cambiosAlumno, COLUMNAS_NOTA, filaANota, notaAFila, sesionAFilas } from './filas';

/** Whose phone this is, and where this person teaches. Null: nowhere now, but some changes may still wait. */
export type Puesto = { yo: string; escuela: string | null };

const YA_EXISTE = '23505';
const SIN_PERMISO = '42501';

/** The class is fine, its slot of the agenda is not: deleted meanwhile, or somebody else's. */
export const esRechazoPorFranja = ({ code, message, details }: Pick<Fallo, 'code' | 'message' | 'details'>) =>
  (code === '23503' && /franja/i.test(`${message} ${details}`)) ||
  (code === '42501' && /franja|clase de la agenda/i.test(`${message} ${details}`));

/** Sends one change. Null: the server has it. */
export async function enviar(
  op: OpCola,
  { yo, escuela }: Puesto,
  { supabase, repo }: { supabase: Cliente; repo: Repo },
): Promise<Fallo | null> {
  const suEscuela = op.escuela ?? escuela;

  async function subirAlumno(): Promise<Fallo | null> {
    const alumno = repo.obtenerAlumno(op.id);
    if (!alumno) return null;
    const insertar = () => pedir(supabase.from('alumnos').insert(alumnoAFila(alumno, suEscuela, yo)));
    if (op.alta) {
      const fallo = await insertar();
      // It got there the last time and the answer was lost. Since then others may have completed it: only what was
      // changed here goes on top.
      if (fallo?.code !== YA_EXISTE) return fallo;
    }
    const { data, error, status } = await supabase
      .from('alumnos')
      .update(cambiosAlumno(alumno, op.campos))
      .eq('id', op.id)
      .select('id');
    if (error) return comoFallo(error, status);
    return data.length || op.alta ? null : insertar();
  }

  /** Of a class that came from the server and went on here, this phone has only its own part of the track. */
  async function conTrazaEntera(sesion: SesionLocal): Promise<{ fallo: Fallo | null; entera: SesionLocal }> {
    const { id, puntos, actualizadoEn } = sesion;
    if (!puntos.length || actualizadoEn === undefined) return { fallo: null, entera: sesion };
    const { data, error, status } = await supabase.from('sesiones').select('puntos').eq('id', id).maybeSingle();
    if (error) return { fallo: comoFallo(error, status), entera: sesion };
    const entera = { ...sesion, puntos: juntarTrazas(data?.puntos ?? [], puntos), puntosSimple: [], gps: undefined };
    return { fallo: null, entera: completar(entera) };
  }

  async function subirSesion(): Promise<Fallo | null> {
    const sesion = repo.obtenerSesion(op.id);
    if (!sesion) return null;
    const { fallo: sinTraza, entera } = await conTrazaEntera(sesion);
    if (sinTraza) return sinTraza;
    const { fila, eventos } = sesionAFilas(entera, suEscuela, yo);
    // First its place, then its faults, and the whole row last: another phone that saw a finished class without its
    // faults would send it back like that.
    if (!sesion.enServidor) {
      const { id, autoescuela_id, alumno_id, profesor_id, tipo, inicio } = fila;
      const sitio = { id, autoescuela_id, alumno_id, profesor_id, tipo, inicio };
      const fallo = await pedir(supabase.from('sesiones').upsert(sitio));
      if (fallo) return fallo;
      repo.marcarSesionEnServidor(op.id);
      return subirSesion();
    }
    const sinFaltas = await pedir(supabase.rpc('sincronizar_eventos', { p_sesion: op.id, p_eventos: eventos }));
    if (sinFaltas && !esRechazo(sinFaltas)) return sinFaltas;

    const { data, error, status } = await supabase.from('sesiones').update(fila).eq('id', op.id).select('id');
    if (error) {
      const fallo = comoFallo(error, status);
      if (!sesion.franjaId || !esRechazoPorFranja(fallo)) return fallo;
      repo.quitarFranja(op.id);
      return subirSesion();
    }
    if (!data.length) {
      // Its teacher deleted it on another phone. Only the one that recorded it knows better: it has all of it.
      if (sesion.actualizadoEn !== undefined && !sesion.puntos.length) return null;
      repo.volverASubir(op.id);
      return comoFallo({ message: 'Sent again with the next run.' }, 0);
    }
    repo.marcarSesionSubida(sesion);
    return sinFaltas;
  }

  async function subirNota(): Promise<Fallo | null> {
    const sesion = repo.obtenerSesion(op.id);
    if (!sesion?.nota) return null;
    const fallo = await pedir(supabase.from('notas_clase').upsert(notaAFila(op.id, sesion.nota)));
    if (fallo?.code !== SIN_PERMISO) return fallo;
    const ajena = await cederNota(supabase, sesion, sesion.nota, yo);
    if (!ajena) return fallo;
    // What was written meanwhile waits for its own turn.
    const igual = JSON.stringify(repo.obtenerSesion(op.id)?.nota) === JSON.stringify(sesion.nota);
    if (igual) repo.ponerNota(op.id, ajena);
    return null;
  }

  try {
    if (op.tabla === 'notas') return await subirNota();
    if (op.op === 'delete') return await pedir(supabase.from(op.tabla).delete().eq('id', op.id));
    if (op.tabla === 'sesiones') return await subirSesion();
    const fallo = await subirAlumno();
    if (!fallo) repo.marcarAlumnoSubido(op.id);
    return fallo;
  } catch (error) {
    // A record that cannot even be written down must not hold up the others.
    return comoFallo({ message: String(error), code: 'TELEFONO' }, 400);
  }
}

/**
 * A class has one note, and a colleague's got there first: what this teacher wrote joins the remarks on the student,
 * which everybody reads before a class. Answers the colleague's note; null when it was something else, or has to wait.
 */
async function cederNota(supabase: Cliente, sesion: SesionLocal, nota: NotaClase, yo: string) {
  const [{ data: ajena }, { data: alumno }] = await Promise.all([
    supabase.from('notas_clase').select(COLUMNAS_NOTA).eq('sesion_id', sesion.id).neq('autor_id', yo).maybeSingle(),
    supabase.from('alumnos').select('notas').eq('id', sesion.alumnoId).maybeSingle(),
  ]);
  if (!ajena || !alumno) return null;
  const escrito = [nota.texto, nota.paraAlumno].filter(Boolean).join(' · ');
  const apunte = `Clase del ${fechaCortaES(sesion.inicio)}: ${escrito}`;
  const yaEsta = `\n${alumno.notas}\n`.includes(`\n${apunte}\n`); // the answer was lost the last time
  if (escrito && !yaEsta) {
    const notas = [alumno.notas, apunte].filter(Boolean).join('\n');
    if (await pedir(supabase.from('alumnos').update({ notas }).eq('id', sesion.alumnoId))) return null;
  }
  return filaANota(ajena);
}

async function pedir(consulta: PromiseLike<Omit<Respuesta, 'data'>>): Promise<Fallo | null> {
  const { error, status } = await consulta;
  return error && comoFallo(error, status);
}
