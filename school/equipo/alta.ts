import { type Credencial } from '@/account/credenciales';
import { guardarDniProfesor, invocar } from '@/account/cuentas';
import { type Respuesta } from '@/account/fallos';
import { SIN_RESPUESTA, sinRespuesta } from '@/core/peticiones';

/** A new teacher. `intento` is the phone's name for the account: tried again, it is the same one. */
export type Persona = Readonly<{ intento: string; nombre: string; apellidos: string; dni: string }>;

type Creado = { profesor: { id: string; nombre: string; nickname: string }; password: string };

/**
 * Accounts are made one after another: one that is refused doesn't stop the rest. After one without an answer the rest
 * count as that too: nobody waits for each of them. `faltan`: the attempts that gave no account.
 */
export async function darDeAlta(ae: string, personas: readonly Persona[]) {
  const lista: Credencial[] = [];
  const faltan: string[] = [];
  let callado = false;
  const sinDni: string[] = [];
  for (const { intento, nombre, apellidos, dni } of personas) {
    const datosDe = { autoescuela_id: ae, nombre_pila: nombre, apellidos, intento };
    const { datos, error }: Respuesta<Creado> = callado
      ? { datos: null, error: SIN_RESPUESTA }
      : await invocar({ accion: 'crear_profesor', ...datosDe });
    if (!datos) {
      callado ||= sinRespuesta(error);
      faltan.push(intento);
      const completo = `${nombre} ${apellidos}`.trim();
      lista.push({ nombre: completo, usuario: '', password: '', error: error || 'No se pudo crear' });
      continue;
    }
    const { profesor, password } = datos;
    lista.push({ nombre: profesor.nombre, usuario: profesor.nickname, password });
    const fallo = dni ? await guardarDniProfesor(profesor.id, dni) : null;
    callado ||= sinRespuesta(fallo);
    if (fallo !== null) sinDni.push(fallo);
  }
  return { lista, faltan, aviso: avisoDni(sinDni) };
}

function avisoDni(fallos: readonly string[]): string | undefined {
  if (fallos.some(sinRespuesta)) return 'Creados, pero puede que falte algún DNI: míralo en su ficha.';
  if (!fallos.length) return undefined;
  const cuantos = fallos.length === 1 ? 'un DNI no se ha guardado' : `${fallos.length} DNI no se han guardado`;
  return `Creados, pero ${cuantos}: ponlo desde su ficha.`;
}
