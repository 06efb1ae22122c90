import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useAnswer } from '@/ui/useAnswer';

/**
 * The server's quote for what is entered; null asks for none. The old quote stands until the new one comes. `onQuote`
 * hears of each, and of null when none is valid any more.
 */
export function useQuote<A, Q>(ask: (about: A) => Promise<Q>, about: A | null, onQuote: (quote: Q | null) => void) {
  const [attempt, setAttempt] = useState(0);
  const { data, error, busy } = useAnswer(() => ask(about as A), about && JSON.stringify([attempt, about]), {
    keep: true,
  });
  const quote = error === null ? data : null;
  const tell = useRef(onQuote);
  useLayoutEffect(() => {
    tell.current = onQuote;
  });
  useEffect(() => tell.current(quote), [quote]);
  return {
    quote,
    waiting: busy && quote === null,
    retry: error !== null && !busy ? () => setAttempt(attempt + 1) : null,
  };
}
