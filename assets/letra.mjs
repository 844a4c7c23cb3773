// Makes the app's typeface: Urbanist without the letters that it draws too poorly. Where a font lacks one, the system's
// own stands in.
// node assets/letra.mjs
import { readFile, writeFile } from 'node:fs/promises';

/** The ordinals look like "o" and "a", and the dots of a hidden password can't be counted in the sun. */
const FUERA = 'ºª•';

for (const peso of ['400Regular', '500Medium', '600SemiBold', '800ExtraBold']) {
  const nombre = `Urbanist_${peso}.ttf`;
  const fuente = await readFile(
    new URL(`../node_modules/@expo-google-fonts/urbanist/${peso}/${nombre}`, import.meta.url),
  );
  const cmap = fuente.subarray(fuente.readUInt32BE(fuente.indexOf('cmap', 12, 'latin1') + 8));
  // Ranges of letters in four columns: the last letter, the first, a difference that none of ours has, and how far from
  // there the range's drawings are listed.
  const rangos = cmap.subarray(cmap.readUInt32BE(8));
  const columna = rangos.readUInt16BE(6);
  for (const letra of FUERA) {
    const codigo = letra.codePointAt(0);
    let rango = 14;
    while (rangos.readUInt16BE(rango) < codigo) rango += 2;
    const primera = rangos.readUInt16BE(rango + columna + 2);
    const lista = rango + 3 * columna + 2;
    rangos.writeUInt16BE(0, lista + rangos.readUInt16BE(lista) + 2 * (codigo - primera));
  }
  await writeFile(new URL(`letra/${nombre}`, import.meta.url), fuente);
}
