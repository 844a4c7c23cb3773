/**
 * A queue: what is given to it runs one at a time, in order. Whoever gave it hears how it ended; a failure keeps nobody
 * else from their turn.
 */
export function unoTrasOtro(): <T>(hacer: () => Promise<T>) => Promise<T> {
  let ultimo: Promise<unknown> = Promise.resolve();
  return async (hacer) => {
    const este = ultimo.then(hacer);
    ultimo = este.catch(() => {});
    return este; // as a promise of its own: a failure that nobody waits for is still reported
  };
}
