const LETRAS = 'TRWAGMYFPDXBNJZSQVHLCKE';

/** Numbers from 99,900,000 on belong to nobody. A foreigner's begins with the letter that stands for its first digit. */
export function dniDe(n: number, extranjero = false): string {
  const numero = extranjero ? 19_900_000 + n * 37 : 99_900_000 + n * 37;
  const cifras = extranjero ? `Y${String(numero).slice(1)}` : String(numero);
  return cifras + LETRAS[numero % 23];
}
