/** For each call of a sign-out: nobody waits longer for a server that does not answer. */
export const SIGN_OUT_LIMIT = 10_000;

/** Runs a request with a signal that cancels it after `ms`; running out counts as no answer, whether it listens or not. */
export function timeLimit<T>(ms: number, request: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const stop = new AbortController();
  let timer: ReturnType<typeof setTimeout>;
  const up = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      stop.abort();
      setTimeout(() => reject(new Error('the time is up'))); // who listens says it in its own words
    }, ms);
  });
  const answer = (async () => request(stop.signal))(); // also what fails before it has begun
  return Promise.race([answer, up]).finally(() => clearTimeout(timer));
}

/** The first to answer: the work, or null when the time is up. */
export function within<T>(ms: number, work: Promise<T>): Promise<T | null> {
  let timer: ReturnType<typeof setTimeout>;
  const up = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), ms);
  });
  return Promise.race([work, up]).finally(() => clearTimeout(timer));
}
