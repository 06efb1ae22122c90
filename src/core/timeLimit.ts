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
