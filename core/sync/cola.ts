import { crearEmisor, type Emisor } from '@/core/emisor';
import { leerJSON } from '@/core/kv';
import { recortar } from '@/core/texto';
import { type Almacen } from '@/device/tipos';

export type CambioCola = Readonly<{
  tabla: 'alumnos' | 'sesiones' | 'notas';
  op: 'upsert' | 'delete';
  /** Of a note: the id of its class. */
  id: string;
  /** A student whom the server has never seen. */
  alta?: true;
  /** Fields of a student changed since the server last took them. Absent: all that a form can change. */
  campos?: readonly string[];
}>;

/** A record whose latest change has not reached the server. `t` tells this version from a later one. */
export type OpCola = CambioCola &
  Readonly<{
    t: number;
    /** Times the server refused this version, and what it last said. */
    intentos?: number;
    error?: string;
    /** The school it was made in, when the teacher has moved to another one since. */
    escuela?: string;
  }>;

/** What the queue holds of a record after one more change: one entry, that covers the pending one too. */
export function sumar(previa: OpCola | undefined, cambio: CambioCola, ahora: number): OpCola {
  const { tabla, op, id } = cambio;
  const nueva = {
    tabla,
    op,
    id,
    // Two changes within a millisecond, or a clock put back, must not look like the same version.
    t: Math.max(ahora, (previa?.t ?? 0) + 1),
    ...(previa?.escuela && { escuela: previa.escuela }),
  };
  if (op === 'delete') return nueva;
  const pendiente = previa?.op === 'upsert' ? previa : undefined;
  const todos = !cambio.campos || (pendiente && !pendiente.campos);
  return {
    ...nueva,
    ...((cambio.alta || pendiente?.alta) && { alta: true }),
    ...(!todos && { campos: [...new Set([...(pendiente?.campos ?? []), ...(cambio.campos ?? [])])] }),
  };
}

const mismoRegistro = (a: CambioCola, b: CambioCola) => a.tabla === b.tabla && a.id === b.id;
const misma = (a: OpCola, b: OpCola) => mismoRegistro(a, b) && a.t === b.t;

export type Cola = {
  leer(): readonly OpCola[];
  tiene(op: OpCola): boolean;
  encolar(cambio: CambioCola): void;
  /** The entries that these changes lead to, without storing them. */
  preparar(cambios: readonly CambioCola[]): OpCola[];
  poner(entradas: readonly OpCola[]): void;
  /** Removes this version, not a later one. */
  quitar(op: OpCola): void;
  marcarFallo(op: OpCola, mensaje: string): void;
  /** From now on the teacher is somewhere else: what waits belongs to the school it was made in. */
  atribuir(escuela: string): void;
  vaciar(): void;
  /** True: there is something new to send. */
  cambio: Emisor<boolean>;
};

const CLAVE = 'ae_cola_v1';

/** Changes that wait for the server, oldest first, at most one entry for each record. */
export function crearCola(kv: Almacen): Cola {
  const cambio = crearEmisor<boolean>();
  let entradas: readonly OpCola[] | null = null;

  const leer = () => (entradas ??= leerJSON<readonly OpCola[]>(CLAVE, [], kv));
  const guardar = (nuevas: readonly OpCola[], hayNuevo = false) => {
    entradas = nuevas;
    kv.escribir(CLAVE, JSON.stringify(nuevas));
    cambio.emitir(hayNuevo);
  };
  const preparar = (cambios: readonly CambioCola[]) =>
    cambios.map((c) =>
      sumar(
        leer().find((op) => mismoRegistro(op, c)),
        c,
        Date.now(),
      ),
    );
  const poner = (nuevas: readonly OpCola[]) =>
    guardar([...leer().filter((op) => !nuevas.some((n) => mismoRegistro(n, op))), ...nuevas], true);

  const tiene = (op: OpCola) => leer().some((otra) => misma(otra, op));
  /** Nothing is written for an entry that is gone: a request may end after the sign-out has emptied the phone. */
  const sustituir = (op: OpCola, por: (actual: OpCola) => readonly OpCola[]) => {
    if (tiene(op)) guardar(leer().flatMap((otra) => (misma(otra, op) ? por(otra) : otra)));
  };

  return {
    leer,
    tiene,
    encolar: (c) => poner(preparar([c])),
    preparar,
    poner,
    quitar: (op) => sustituir(op, () => []),
    marcarFallo: (op, mensaje) =>
      sustituir(op, (actual) => [{ ...actual, intentos: (actual.intentos ?? 0) + 1, error: recortar(mensaje, 300) }]),
    atribuir: (escuela) => guardar(leer().map((op) => ({ escuela, ...op }))),
    vaciar: () => guardar([]),
    cambio,
  };
}
