import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { useFresh } from './useFresh';

/** Loads again `every` ms while the screen has the focus; null stops it. A slow answer gets three times as long. */
export function usePoll({ busy, reload }: Pick<ReturnType<typeof useFresh>, 'busy' | 'reload'>, every: number | null) {
  useFocusEffect(
    useCallback(() => {
      if (every === null) return;
      const timer = setInterval(() => reload(), busy ? 3 * every : every);
      return () => clearInterval(timer);
    }, [busy, reload, every]),
  );
}
