import { randomBytes, randomInt, scrypt as scryptLento, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const scrypt = promisify(scryptLento) as (clave: string, sal: Buffer, largo: number) => Promise<Buffer>;

/** The text that is stored for a password: its salt and its scrypt, in hex. */
export async function cifrarClave(clave: string): Promise<string> {
  const sal = randomBytes(16);
  return `${sal.toString('hex')}:${(await scrypt(clave, sal, 32)).toString('hex')}`;
}

/** An empty `guardada` is nobody's password; it takes as long to say so. */
export async function esClave(clave: string, guardada: string): Promise<boolean> {
  const [sal = '', resumen = ''] = guardada.split(':');
  const calculado = await scrypt(clave, Buffer.from(sal, 'hex'), 32);
  const debido = Buffer.from(resumen, 'hex');
  return debido.length === calculado.length && timingSafeEqual(calculado, debido);
}

/** Without look-alikes: people copy these from a sheet of paper. */
const LETRAS = 'abcdefghjkmnpqrstuvwxyzACDEFGHJKLMNPQRTUVWXY34679';

export const claveProvisional = (largo = 12): string =>
  Array.from({ length: largo }, () => LETRAS[randomInt(LETRAS.length)]).join('');
