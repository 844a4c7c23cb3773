export const SIN_COBERTURA = 'Sin conexión: inténtalo cuando vuelva la cobertura.';

type Respuesta = Readonly<{ error: { message: string } | null; status: number }>;

/** What a person reads when a request failed, or null. Without an answer there is no status. */
export const falloDe = ({ error, status }: Respuesta): string | null =>
  error && (status ? error.message : SIN_COBERTURA);
