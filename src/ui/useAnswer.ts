import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { errorText as anyErrorText } from './errors';

type Options = { wait?: number; keep?: boolean; errorText?: (e: unknown) => string };

/**
 * Asks once `key` has stood still for `wait` ms; null asks nothing. Only the answer to the newest key counts; with `keep`
 * the last one stays until then, and through a failure.
 */
export function useAnswer<T>(
  ask: () => Promise<T>,
  key: string | null,
  { wait = 300, keep = false, errorText = anyErrorText }: Options = {},
) {
  const [last, setLast] = useState({
    key: null as string | null,
    data: null as T | null,
    error: null as string | null,
  });
  const now = useRef({ ask, errorText });
  useLayoutEffect(() => {
    now.current = { ask, errorText };
  });
  useEffect(() => {
    if (key === null) {
      setLast({ key, data: null, error: null });
      return;
    }
    let over = false;
    const timer = setTimeout(() => {
      now.current.ask().then(
        (data) => {
          if (!over) setLast({ key, data, error: null });
        },
        (e) => {
          if (!over) setLast((l) => ({ key, data: keep ? l.data : null, error: now.current.errorText(e) }));
        },
      );
    }, wait);
    return () => {
      over = true;
      clearTimeout(timer);
    };
  }, [key, wait, keep]);
  const answered = last.key === key;
  return {
    data: key !== null && (answered || keep) ? last.data : null,
    error: key !== null && (answered || keep) ? last.error : null,
    busy: key !== null && !answered,
  };
}
