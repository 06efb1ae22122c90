/** For each call of a sign-out: nobody waits longer for a server that does not answer. */
export const SIGN_OUT_LIMIT = 10_000;

/** Runs a request with a signal that cancels it after `ms`; running out counts as no answer. */
export async function timeLimit<T>(ms: number, request: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const stop = new AbortController();
  const timer = setTimeout(() => stop.abort(), ms);
  try {
    return await request(stop.signal);
  } finally {
    clearTimeout(timer);
  }
}
