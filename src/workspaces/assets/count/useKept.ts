import { useEffect, useRef, useState } from 'react';
import { isRefusal } from '@/core/api';
import { readStored, writeStored } from '@/core/stored';
import { useSyncStore } from '@/core/syncStore';
import { useFresh } from '@/ui/useFresh';
import { faErr } from '../errors';

/**
 * What the server said last shows at once, also in a cellar where it can't be asked; its answer then takes the place. `key`
 * is the name under which the phone keeps it.
 */
export function useKept<T>(key: string, load: () => Promise<T>) {
  const [copy, setCopy] = useState<{ of: string; data: T | null }>({ of: '', data: null });
  useEffect(() => {
    readStored<T>(key).then(
      (data) => setCopy({ of: key, data }),
      () => {},
    );
  }, [key]);

  const online = useSyncStore((sync) => sync.online);
  const keep = (data: T) => void writeStored(key, data).catch(() => {});
  const turn = useRef(0);
  const [silent, setSilent] = useState(false); // the newest load got no answer, rather than a refusal
  const fresh = useFresh(
    async () => {
      const mine = ++turn.current;
      try {
        const data = await load();
        if (mine === turn.current) keep(data);
        return data;
      } catch (e) {
        if (mine === turn.current) setSilent(!isRefusal(e));
        throw e;
      }
    },
    { question: key, watch: String(online), errorText: faErr },
  );
  const refused = fresh.error !== null && !silent;
  return {
    ...fresh,
    data: fresh.data ?? (copy.of === key && !refused ? copy.data : null),
    /** Whether the server has been heard since the screen was opened. */
    isFresh: fresh.data !== null,
    /** The last load got no answer, so that older data shows. */
    silent: fresh.error !== null && silent,
    put: (data: T) => {
      keep(data);
      fresh.setData(data);
    },
  };
}
