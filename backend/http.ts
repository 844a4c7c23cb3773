import type { Base, Quien } from './base';

/** A request as the protocols read it: headers in lower case, the body still as it came. */
export interface Peticion {
  metodo: string;
  url: URL;
  cabeceras: Record<string, string | undefined>;
  cuerpo: Buffer;
  quien: Quien;
}

export interface Respuesta {
  estado: number;
  cuerpo?: string | Uint8Array;
  cabeceras?: Record<string, string>;
}

export interface Entorno {
  base: Base;
  /** The address under which this backend answers, without a slash at the end. */
  servidor: string;
}

/** One file per protocol or outside service exports one of these; `servidor.ts` chooses by the path. */
export type Protocolo = (peticion: Peticion, entorno: Entorno) => Promise<Respuesta>;

export const json = (estado: number, valor: unknown, cabeceras?: Record<string, string>): Respuesta => ({
  estado,
  cuerpo: typeof valor === 'string' ? valor : JSON.stringify(valor),
  cabeceras: { 'content-type': 'application/json; charset=utf-8', ...cabeceras },
});
