/**
 * Runs a task one at a time. Whoever asks during a run waits for one that starts after it, and shares that one: what
 * was changed before asking is always in the run that one waits for.
 */
export function enComun<T>(tarea: () => Promise<T>): () => Promise<T> {
  let enCurso: Promise<T> | null = null;
  let siguiente: Promise<T> | null = null;
  const correr = () =>
    (enCurso = tarea().finally(() => {
      enCurso = null;
    }));
  return () => {
    if (!enCurso) return siguiente ?? correr();
    siguiente ??= enCurso
      .catch(() => {})
      .then(() => {
        siguiente = null;
        return correr();
      });
    return siguiente;
  };
}
