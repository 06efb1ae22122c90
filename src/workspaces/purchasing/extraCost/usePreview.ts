import { useState } from 'react';
import { useAnswer } from '@/ui/useAnswer';
import type { SplitMethod } from '../extraCosts';

/**
 * What the server says that a body will come to, before it is sent. Only the answer to exactly this body is `current`.
 * After a failure `retry` asks again.
 */
export function usePreview<B extends { split_method: SplitMethod }, P extends { split_method: SplitMethod }>(
  body: B | null,
  ask: (body: B) => Promise<P>,
  errorText: (e: unknown) => string,
) {
  const [tries, setTries] = useState(0);
  const key = body && JSON.stringify([body, tries]);
  const { data, error, busy } = useAnswer(() => ask(body as B), key, { errorText });
  const [latest, setLatest] = useState<P | null>(null);
  if (data && data !== latest) setLatest(data);
  return {
    current: !busy && data?.split_method === body?.split_method ? data : null,
    /** Of the last answer: what does not change with each letter, such as whether weights are known. */
    latest,
    busy,
    error: busy ? null : error,
    retry: () => setTries((n) => n + 1),
  };
}
