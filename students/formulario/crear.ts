import { type PerfilUsuario } from '@/core/perfil';
import { sinRespuesta } from '@/core/peticiones';
import { type AlumnoLocal } from '@/core/registros';
import { repo } from '@/core/repo';
import { subirPendientes } from '@/core/sync/sync';
import { nombreCompleto } from '@/records/estado';
import { apuntarAlAlta } from '@/records/pagadas';
import { enumerar } from '@/ui/texto/frases';
import { ymd } from '@/ui/texto/formato';
import { avisar, confirmar } from '@/ui/ventanas/peticiones';
import { type Alta, type ClasesDeAlta, leerClases } from './alta';
import { aAlumno } from './formulario';
import { comprobarAlta } from './tocayos';

/** Creates the students on this phone. Null when something is wrong with them, or the person thinks again. */
export async function crearAlumnos(altas: readonly Alta[], yo: PerfilUsuario): Promise<AlumnoLocal[] | null> {
  const { bloqueo, dudas } = comprobarAlta(altas, repo.listarAlumnos());
  if (bloqueo) {
    avisar('No se puede crear', bloqueo);
    return null;
  }
  const leidas: { alta: Alta; clases: ClasesDeAlta }[] = [];
  for (const alta of altas) {
    const clases = leerClases(alta);
    if (typeof clases === 'string') {
      avisar('Revisa las clases', clases);
      return null;
    }
    leidas.push({ alta, clases });
  }
  if (dudas.length) {
    const pregunta = `${dudas.join('\n')}\n\nComo tiene otro DNI, es otra persona. ¿Crear el alumno nuevo?`;
    if (!(await confirmar('Hay alguien que se llama igual', pregunta, { ok: 'Crear' }))) return null;
  }

  const creados = leidas.map(({ alta, clases }) => ({
    clases,
    alumno: repo.crearAlumno({
      ...aAlumno(alta),
      profesorId: yo.id,
      clasesAntes: clases.antes || undefined,
    }),
  }));
  const { autoescuela_id: escuela } = yo;
  const contratadas = creados.filter(({ clases }) => clases.contratadas !== 0);
  if (escuela && contratadas.length) void apuntarContratadas(escuela, contratadas);
  return creados.map(({ alumno }) => alumno);
}

async function apuntarContratadas(
  escuela: string,
  creados: readonly { alumno: AlumnoLocal; clases: ClasesDeAlta }[],
): Promise<void> {
  const subida = subirPendientes();
  const intentos = await Promise.all(
    creados.map(async ({ alumno, clases: { contratadas: clases, importe } }) => {
      const pago = { clases, importe, fecha: ymd(Date.now()), nota: 'Al dar de alta' };
      const puesto = await apuntarAlAlta(escuela, alumno.id, pago, subida);
      return typeof puesto === 'string' ? [{ alumno, error: puesto }] : [];
    }),
  );
  const fallos = intentos.flat();
  const quienes = enumerar(fallos.map(({ alumno }) => nombreCompleto(alumno)));
  const yaEstan = `${quienes} ya ${fallos.length === 1 ? 'tiene' : 'tienen'} ficha`;
  if (fallos.some(({ error }) => sinRespuesta(error)))
    avisar(
      'Revisa las clases contratadas',
      `${yaEstan}, pero de sus clases contratadas no ha llegado respuesta. Mira allí, en «Clases», si están.`,
    );
  else if (fallos.length)
    avisar(
      'Faltan las clases contratadas',
      `${yaEstan}, pero no se han podido apuntar sus clases contratadas. Apúntalas allí, en «Clases».`,
    );
}
