/** "a" · "a y b" · "a, b y c" */
export function enumerar(textos: readonly string[]): string {
  const ultimo = textos.at(-1) ?? '';
  return textos.length < 2 ? ultimo : `${textos.slice(0, -1).join(', ')} y ${ultimo}`;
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
