/** What somebody needs to sign in for the first time. */
export type Credencial = Readonly<{
  nombre: string;
  usuario: string;
  email?: string;
  password: string;
  /** This account could not be made: there is nothing but the name. */
  error?: string;
}>;

export type LoteCredenciales = Readonly<{ titulo: string; lista: readonly Credencial[]; t: number }>;

const MINUTO = 60_000;
const DURACION = 10 * MINUTO;

/** In memory only: nobody can read a password again later, neither here nor on the server. */
let lote: LoteCredenciales | null = null;

export function guardarCredenciales(
  titulo: string,
  lista: readonly Credencial[],
  ahora = Date.now(),
): LoteCredenciales {
  return (lote = { titulo, lista, t: ahora });
}

export function olvidarCredenciales(): void {
  lote = null;
}

/** The last passwords handed out, for ten minutes. */
export function credencialesRecientes(ahora = Date.now()): (LoteCredenciales & { restanteMin: number }) | null {
  const quedan = lote ? lote.t + DURACION - ahora : -1;
  if (quedan < 0) olvidarCredenciales();
  return lote && { ...lote, restanteMin: Math.max(1, Math.ceil(quedan / MINUTO)) };
}

/** The message that people send on. */
export function textoCredenciales(lista: readonly Credencial[]): string {
  const bloques = lista
    .filter(({ error }) => !error)
    .map(({ nombre, usuario, email, password }) =>
      [nombre, `Usuario: ${usuario}`, ...(email ? [`Email: ${email}`] : []), `Contraseña: ${password}`].join('\n'),
    );
  return `Acceso a Velmora\n\n${bloques.join('\n\n')}`;
}
