import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { useFresh } from './useFresh';

const LONGEST = 120_000; // by then every load has ended

/**
 * Loads again `every` ms while the screen has the focus; null stops it. A load that runs is left to its end: given up for a
 * newer one, it could never tell that the server is silent.
 */
export function usePoll({ busy, reload }: Pick<ReturnType<typeof useFresh>, 'busy' | 'reload'>, every: number | null) {
  useFocusEffect(
    useCallback(() => {
      if (every === null) return;
      const timer = setInterval(() => reload(), busy ? Math.max(LONGEST, every) : every);
      return () => clearInterval(timer);
    }, [busy, reload, every]),
  );
}
