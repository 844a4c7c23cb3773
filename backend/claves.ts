import { createHmac, randomBytes, scrypt as scryptLento, timingSafeEqual } from 'node:crypto';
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

const LARGO = 12;

/** The same for the same two texts, and a secret to who knows only one of them. */
export function claveProvisional(nombre: string, sal: string): string {
  const base = BigInt(LETRAS.length);
  let resto = BigInt(`0x${createHmac('sha256', sal).update(nombre).digest('hex')}`);
  let clave = '';
  for (; clave.length < LARGO; resto /= base) clave += LETRAS[Number(resto % base)];
  return clave;
}
