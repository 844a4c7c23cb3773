import { invocar } from '@/account/cuentas';
import { type Respuesta } from '@/account/fallos';
import { PROPIO } from '@/core/memoria';
import { SIN_RESPUESTA } from '@/core/peticiones';
import { registro } from '@/platform/datos';

export type EscuelaCreada = Readonly<{ id: string; nombre: string }>;

/**
 * Makes schools, for a form that may have to try again. The answer to an earlier attempt may have got lost: then the
 * school is there already, and there must not be a second one.
 */
export function crearUnaVez() {
  let antes: ReadonlySet<string> | null = null;
  return async (nombre: string): Promise<Respuesta<EscuelaCreada>> => {
    const todas = await registro.recargar(PROPIO);
    if (!todas) return { datos: null, error: SIN_RESPUESTA };
    const llegada = todas.find((escuela) => antes && !antes.has(escuela.id) && escuela.nombre === nombre);
    if (llegada) return { datos: llegada, error: null };
    antes ??= new Set(todas.map(({ id }) => id));
    const { datos, error } = await invocar<{ autoescuela?: EscuelaCreada }>({ accion: 'crear_autoescuela', nombre });
    if (!datos?.autoescuela) return { datos: null, error: error || 'No se pudo crear la autoescuela' };
    void registro.recargar(PROPIO);
    return { datos: datos.autoescuela, error: null };
  };
}
