/** "y" gives way to "e" before the same sound, which "hierro" hasn't; so does "o" to "u". */
const ANTE = { y: [/^(h?[ií](?![aeou])|y(?![aeiouáéíóú]))/i, 'e'], o: [/^h?[oó]/i, 'u'] } as const;

/** "a" · "a y b" · "a, b y c", with the word in between that its neighbour allows. */
export function enumerar(textos: readonly string[], union: 'y' | 'o' = 'y'): string {
  const ultimo = textos.at(-1) ?? '';
  const [suena, otra] = ANTE[union];
  return textos.length < 2
    ? ultimo
    : `${textos.slice(0, -1).join(', ')} ${suena.test(ultimo) ? otra : union} ${ultimo}`;
}

/** The letter on a school's badge. They are nearly all called "Autoescuela …", which tells nothing. */
export function inicialEscuela(nombre: string): string {
  const [letra = '?'] = nombre.replace(/^autoescuela\s+/i, '').trim();
  return letra.toLocaleUpperCase('es-ES');
}

/** Ver más (quedan 12.345) */
export function textoVerMas(quedan: number): string {
  return `Ver más (${quedan === 1 ? 'queda' : 'quedan'} ${quedan.toLocaleString('es-ES')})`;
}

/** 1 falta · 2 faltas · 2 reuniones */
export const contar = (n: number, una: string, varias = `${una}s`): string => `${n} ${n === 1 ? una : varias}`;

/** la falta · las 2 faltas · las faltas, when there are none */
export const las = (n: number, una: string): string => (n === 1 ? `la ${una}` : `las ${n ? `${n} ` : ''}${una}s`);
