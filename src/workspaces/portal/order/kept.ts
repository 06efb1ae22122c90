import { useEffect, useLayoutEffect, useRef } from 'react';
import { type PortalOrder, usePortalStore } from '@/core/portal';
import { getStoredBaseUrl } from '@/core/server';
import type { Quantities } from './quantities';

/** What was typed, and the order that it was typed over. */
type Kept = { typed: Quantities; over: PortalOrder | null };
const kept = new Map<string, Kept>();
const placeOf = (user: string, order: string) => [getStoredBaseUrl(), user, order].join('|');

/** The order as it stood when its form was left: the form then tells what has changed since. */
export const keptOrder = (order: string) =>
  kept.get(placeOf(`${usePortalStore.getState().me?.customer_user_id}`, order))?.over;

/**
 * Who looks something up while he writes an order, or whose session ends, finds what he had typed when he opens the same form
 * again. Gives what forgets it, once the order is sent.
 */
export function useKept(order: string, now: Kept, fill: (typed: Quantities) => void) {
  const user = usePortalStore((s) => s.me?.customer_user_id);
  const of = user === undefined ? null : placeOf(user, order);
  const last = useRef<(Kept & { of: string }) | null>(null);
  const isSent = useRef(false);
  useLayoutEffect(() => {
    if (of !== null) last.current = { ...now, of };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once it is known who is there
  useEffect(() => {
    const before = of !== null && kept.get(of);
    if (!before) return;
    fill(before.typed);
    kept.delete(of);
  }, [of]);
  useEffect(
    () => () => {
      if (last.current && !isSent.current && Object.keys(last.current.typed).length > 0)
        kept.set(last.current.of, last.current);
    },
    [],
  );
  return () => {
    isSent.current = true;
  };
}
