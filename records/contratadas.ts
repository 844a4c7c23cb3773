// Classes contracted together with new students. They are entered once the server knows these, and the app may be closed
// before: until then this phone keeps them.
import { escribirJSON, leerJSON } from '@/core/kv';
import { sinRespuesta } from '@/core/peticiones';
import { subirPendientes } from '@/core/sync/sync';
import { enumerar } from '@/ui/texto/frases';
import { avisar } from '@/ui/ventanas/peticiones';
import { apuntarAlAlta, type Pago } from './pagadas';

type Contratadas = Readonly<{ escuela: string; alumnoId: string; alumno: string; pago: Pago }>;

const CLAVE = 'ae_contratadas';
const leer = () => leerJSON<readonly Contratadas[]>(CLAVE, []);

/** `alumno`: the full name. */
export function contratar(nuevas: readonly Contratadas[]): void {
  escribirJSON(CLAVE, [...leer(), ...nuevas]);
  void apuntarContratadas(nuevas);
}

/** Without `cuales` those that an earlier run of the app has left. */
export async function apuntarContratadas(cuales = leer()): Promise<void> {
  if (!cuales.length) return;
  const subida = subirPendientes();
  const intentos = await Promise.all(
    cuales.map(async ({ escuela, alumnoId, alumno, pago }) => {
      const puesto = await apuntarAlAlta(escuela, alumnoId, pago, subida);
      return typeof puesto === 'string' ? [{ alumno, error: puesto }] : [];
    }),
  );
  const hechas = new Set(cuales.map(({ alumnoId }) => alumnoId));
  escribirJSON(
    CLAVE,
    leer().filter(({ alumnoId }) => !hechas.has(alumnoId)),
  );
  const fallos = intentos.flat();
  const quienes = enumerar(fallos.map(({ alumno }) => alumno));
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
