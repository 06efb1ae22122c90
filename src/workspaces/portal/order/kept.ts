import { useEffect, useLayoutEffect, useRef } from 'react';
import { usePortalStore } from '@/core/portal';
import { getStoredBaseUrl } from '@/core/server';
import type { Quantities } from './quantities';

const kept = new Map<string, Quantities>();

/**
 * Who looks something up while he writes an order, or whose session ends, finds what he had typed when he opens the same form
 * again. Gives what forgets it, once the order is sent.
 */
export function useKept(order: string, typed: Quantities, fill: (typed: Quantities) => void) {
  const user = usePortalStore((s) => s.me?.customer_user_id);
  const of = user === undefined ? null : [getStoredBaseUrl(), user, order].join('|');
  const last = useRef<{ of: string; typed: Quantities } | null>(null);
  const isSent = useRef(false);
  useLayoutEffect(() => {
    if (of !== null) last.current = { of, typed };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once it is known who is there
  useEffect(() => {
    const before = of !== null && kept.get(of);
    if (!before) return;
    fill(before);
    kept.delete(of);
  }, [of]);
  useEffect(
    () => () => {
      if (last.current && !isSent.current && Object.keys(last.current.typed).length > 0)
        kept.set(last.current.of, last.current.typed);
    },
    [],
  );
  return () => {
    isSent.current = true;
  };
}
