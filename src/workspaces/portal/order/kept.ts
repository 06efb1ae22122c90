import { useEffect, useLayoutEffect, useRef } from 'react';
import { usePortalStore } from '@/core/portal';
import { getStoredBaseUrl } from '@/core/server';
import type { Quantities } from './quantities';

let kept: { of: string; typed: Quantities } | null = null;

/**
 * A session can end while an order is being written. What was typed into it waits then until the same user has signed in
 * again and opens the same form.
 */
export function useKept(order: string, typed: Quantities, fill: (typed: Quantities) => void) {
  const user = usePortalStore((s) => s.me?.customer_user_id);
  const of = user === undefined ? null : [getStoredBaseUrl(), user, order].join('|');
  const last = useRef<typeof kept>(null);
  useLayoutEffect(() => {
    if (of !== null) last.current = { of, typed };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once it is known who is there
  useEffect(() => {
    if (kept === null || kept.of !== of) return;
    fill(kept.typed);
    kept = null;
  }, [of]);
  useEffect(
    () => () => {
      const isOver = usePortalStore.getState().token === null;
      if (isOver && last.current && Object.keys(last.current.typed).length > 0) kept = last.current;
    },
    [],
  );
}
