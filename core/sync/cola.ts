import { crearEmisor, type Emisor } from '@/core/emisor';
import { crearLista } from '@/core/lista';
import { type SesionLocal } from '@/core/registros';
import { lineas, recortar } from '@/core/texto';
import { type Almacen, type Cambios } from '@/device/tipos';

export type CambioCola = Readonly<{
  tabla: 'alumnos' | 'sesiones' | 'notas';
  op: 'upsert' | 'delete';
  /** Of a note: the id of its class. */
  id: string;
  /** A student whom the server has never seen. */
  alta?: true;
  /** Fields of a student changed since the server last took them. Absent: all that a form can change. */
  campos?: readonly string[];
  /** With the remarks on a student among them: those that the person saw, and what is there now. */
  notasVistas?: string;
  notas?: string;
  /** A deleted class as it was: should the server refuse, it comes back with what only this phone has of it. */
  borrada?: SesionLocal;
}>;

/** A record whose latest change has not reached the server. `t` tells this version from a later one. */
export type OpCola = Omit<CambioCola, 'notas'> &
  Readonly<{
    t: number;
    /** Times the server refused this version, and what it last said. */
    intentos?: number;
    error?: string;
    /** The school it was made in, when the teacher has moved to another one since. */
    escuela?: string;
  }>;

/**
 * The remarks before several changes of them. The server may have taken the first ones, though nobody heard of it: what the
 * last one takes away was there, and what it puts there was not.
 */
function antesDeTodo(antes: string | undefined, { notasVistas, notas }: CambioCola): string {
  const [previas, vistas, ahora] = [lineas(antes), lineas(notasVistas), lineas(notas)];
  const siguen = previas.filter((linea) => vistas.includes(linea) || !ahora.includes(linea));
  const quitadas = vistas.filter((linea) => !ahora.includes(linea) && !previas.includes(linea));
  return [...siguen, ...quitadas].join('\n');
}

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
  if (op === 'delete') return { ...nueva, ...(cambio.borrada && { borrada: cambio.borrada }) };
  const pendiente = previa?.op === 'upsert' ? previa : undefined;
  const todos = !cambio.campos || (pendiente && !pendiente.campos);
  // Remarks that an older app has queued don't say what was there.
  const { notasVistas: antes } = !pendiente || pendiente.campos?.includes('notas') === false ? cambio : pendiente;
  const notasVistas = cambio.notasVistas === undefined ? antes : antesDeTodo(antes, cambio);
  return {
    ...nueva,
    ...(notasVistas !== undefined && { notasVistas }),
    ...((cambio.alta || pendiente?.alta) && { alta: true }),
    ...(!todos && { campos: [...new Set([...(pendiente?.campos ?? []), ...(cambio.campos ?? [])])] }),
  };
}

const claveDe = ({ tabla, id }: CambioCola) => `${tabla}:${id}`;

export type Cola = {
  /** Oldest first, at most one entry for each record. */
  leer(): readonly OpCola[];
  /** This very version. */
  tiene(op: OpCola): boolean;
  encolar(cambio: CambioCola): void;
  /** Queues changes for a caller that stores the answer together with their records, and then emits `cambio`. */
  anotar(cambios: readonly CambioCola[]): Cambios;
  /** Removes this version, not a later one. */
  quitar(op: OpCola): void;
  marcarFallo(op: OpCola, mensaje: string): void;
  /** From now on the teacher is somewhere else: what waits belongs to the school it was made in. */
  atribuir(escuela: string): void;
  vaciar(): void;
  /** True: there is something new to send. */
  cambio: Emisor<boolean>;
};

/** Changes that wait for the server. */
export function crearCola(kv: Almacen): Cola {
  const cambio = crearEmisor<boolean>();
  const entradas = crearLista<OpCola>(kv, { prefijo: 'ae_cola:', claveDe, antes: 'ae_cola_v1' });

  const leer = () => [...entradas.todos()].sort((a, b) => a.t - b.t);
  const guardar = (cambios: Cambios, hayNuevo = false) => {
    kv.guardar(cambios);
    cambio.emitir(hayNuevo);
  };
  const anotar = (cambios: readonly CambioCola[]) =>
    entradas.cambiar({ poner: cambios.map((c) => sumar(entradas.buscar(claveDe(c)) ?? undefined, c, Date.now())) });
  const tiene = (op: OpCola) => entradas.buscar(claveDe(op))?.t === op.t;

  return {
    leer,
    tiene,
    encolar: (c) => guardar(anotar([c]), true),
    anotar,
    quitar(op) {
      if (tiene(op)) guardar(entradas.cambiar({ quitar: [claveDe(op)] }));
    },
    marcarFallo(op, mensaje) {
      // Nothing is written for an entry that is gone: a request may end after the sign-out has emptied the phone.
      const actual = tiene(op) && entradas.buscar(claveDe(op));
      if (!actual) return;
      const fallida = { ...actual, intentos: (actual.intentos ?? 0) + 1, error: recortar(mensaje, 300) };
      guardar(entradas.cambiar({ poner: [fallida] }));
    },
    atribuir: (escuela) => guardar(entradas.cambiar({ poner: leer().map((op) => ({ escuela, ...op })) })),
    vaciar: () => guardar(entradas.vaciar()),
    cambio,
  };
}
