/**
 * The first `maximo` characters of a text. A cut through the middle of an emoji leaves half of it behind, which the
 * database refuses every time it is sent: that half goes too.
 */
export function recortar(texto: string, maximo: number): string {
  return texto.slice(0, maximo).replace(/[\uD800-\uDBFF]$/, '');
}
