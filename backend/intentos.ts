import { createHash, randomUUID } from 'node:crypto';
import { texto, type Llamada } from './acciones';
import { claveProvisional } from './claves';

/** Something that happens once, however often the phone asks for it. */
export interface Intento {
  /** For the school or the account that it makes. */
  id: string;
  /** For the account that it makes or opens. */
  password: string;
  /** An earlier try did it, and the answer got lost. */
  repetido: boolean;
}

/**
 * A phone that hears nothing asks again under the same name. Tries at the same moment wait for each other here. The name
 * counts only for its caller, and for whom or what it is about: `sobre`.
 */
export async function intentar(llamada: Llamada, sobre: string): Promise<Intento> {
  const nombre = texto(llamada, 'intento') || randomUUID();
  const huella = createHash('sha256').update([llamada.yo, sobre, nombre].join(' ')).digest('hex');
  const [fila] = await llamada.sql(
    `insert into privado.intentos as i (huella) values ($1)
     on conflict (huella) do update set veces = i.veces + 1
     returning id, sal, veces`,
    [huella],
  );
  return { id: fila?.id ?? '', password: claveProvisional(nombre, fila?.sal ?? ''), repetido: fila?.veces !== '1' };
}
