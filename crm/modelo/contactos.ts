// How to reach a prospect: what the register says, what was added by hand, and what was taken out.
import { type FichaCRM, titulo } from './fichas';

export type TelefonoCRM = Readonly<{
  /** Digits alone. */
  numero: string;
  /** Whose it is, or where it comes from. */
  de: string;
  /** Of a number added by hand. */
  nota: string | null;
  movil: boolean;
}>;

const CIFRAS = 9;

/** "+34 600 11 22 33" → "600112233" */
export const numeroTel = (texto: string | null): string =>
  (texto ?? '').replace(/\D/g, '').replace(/^34(?=\d{9}$)/, '');

export function deLaDGT({ secciones }: FichaCRM): { tels: ReadonlyMap<string, string>; emails: readonly string[] } {
  const tels = new Map<string, string>();
  const emails: string[] = [];
  for (const { id, municipio, telefono, movil, email } of secciones) {
    const de = secciones.length > 1 ? `DGT · ${titulo(municipio || id)}` : 'DGT';
    const correo = email?.includes('@') ? email.trim().toLowerCase() : null;
    if (correo) emails.push(correo);
    // Some branches have a phone number where their address should be.
    for (const numero of [telefono, movil, correo ? null : email].map(numeroTel))
      if (numero.length >= CIFRAS && !tels.has(numero)) tels.set(numero, de);
  }
  return { tels, emails };
}

/** Those added by hand first. */
export function telefonos(ficha: FichaCRM): TelefonoCRM[] {
  const { tels } = deLaDGT(ficha);
  const hallados = new Map<string, TelefonoCRM>();
  const poner = (numero: string, de: string, nota: string | null) => {
    if (numero.length < CIFRAS || hallados.has(numero)) return;
    hallados.set(numero, { numero, de, nota, movil: /^[67]\d{8}$/.test(numero) });
  };
  for (const { n, de } of ficha.a.telefonos) {
    const numero = numeroTel(n);
    poner(numero, de ?? tels.get(numero) ?? 'Añadido', de ?? null);
  }
  for (const [numero, de] of tels) if (!ficha.a.quitados.includes(numero)) poner(numero, de, null);
  return [...hallados.values()];
}

export const emails = (ficha: FichaCRM): string[] => [
  ...new Set([...ficha.a.emails, ...deLaDGT(ficha).emails.filter((email) => !ficha.a.quitados.includes(email))]),
];

export const emailCompleto = (texto: string): boolean => /^[^@\s]+@[^@\s]+\.[a-z]{2,}$/i.test(texto);

/** 600 112 233 */
export const telefonoBonito = (numero: string): string =>
  numero.length === CIFRAS ? numero.replace(/(.{3})(.{3})/, '$1 $2 ') : numero;
