import { type Almacen } from '@/device/tipos';

export type Parche<T> = { poner?: readonly T[]; quitar?: readonly string[] };

export type Lista<T> = {
  /** The same array until something changes. */
  todos(): readonly T[];
  buscar(id: string): T | null;
  /** One write for all of it; none when nothing comes out different. */
  cambiar(parche: Parche<T>): boolean;
  vaciar(): void;
};

/** Inside a JSON text there is no bare line break, so records can be told apart without reading them. */
const ENTRE = ',\n';

/**
 * A list kept under one key as one JSON text. Five thousand signed classes are 17 MB of it: every record keeps its own
 * text, and a save only joins them. Readers share the records.
 */
export function crearLista<T extends { id: string }>(kv: Almacen, clave: string): Lista<T> {
  type Fila = { registro: T; texto: string };
  let filas: Map<string, Fila> | null = null;
  let registros: readonly T[] | null = null;

  const abrir = () => (filas ??= new Map(leer<T>(kv.leer(clave)).map((fila) => [fila.registro.id, fila])));

  return {
    todos: () => (registros ??= Array.from(abrir().values(), (fila) => fila.registro)),
    buscar: (id) => abrir().get(id)?.registro ?? null,
    cambiar({ poner = [], quitar = [] }) {
      const todas = abrir();
      let cambia = false;
      for (const id of quitar) cambia = todas.delete(id) || cambia;
      for (const registro of poner) {
        const texto = JSON.stringify(registro);
        if (todas.get(registro.id)?.texto === texto) continue;
        // Read back from the text: whoever made the record may go on changing it.
        todas.set(registro.id, { texto, registro: JSON.parse(texto) as T });
        cambia = true;
      }
      if (cambia) {
        registros = null;
        kv.escribir(clave, `[${Array.from(todas.values(), (fila) => fila.texto).join(ENTRE)}]`);
      }
      return cambia;
    },
    vaciar() {
      filas = new Map();
      registros = null;
      kv.borrar(clave);
    },
  };
}

function leer<T>(texto: string | null): { registro: T; texto: string }[] {
  if (!texto) return [];
  try {
    const registros = JSON.parse(texto) as T[];
    const textos = texto.slice(1, -1).split(ENTRE);
    const propios = textos.length === registros.length;
    return registros.map((registro, i) => ({
      registro,
      texto: (propios && textos[i]) || JSON.stringify(registro),
    }));
  } catch {
    return [];
  }
}
