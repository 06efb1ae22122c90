import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { type OutboxJob, unsyncedJobs } from '@/core/outbox';
import { useSyncStore } from '@/core/syncStore';

const markOf = (jobs: OutboxJob[]) => jobs.map(({ id, status, last_error }) => [id, status, last_error]).join();

/** The user's writes of one kind that lie on this phone, the newest first; read anew whenever the queue has moved. */
export function useUnsentJobs(kind: string, readJobs = unsyncedJobs) {
  const [jobs, setJobs] = useState<OutboxJob[]>([]);
  useFocusEffect(
    useCallback(() => {
      let over = false;
      const read = async () => {
        const now = await readJobs(kind).catch(() => null);
        if (now && !over) setJobs((old) => (markOf(old) === markOf(now) ? old : now));
      };
      read();
      const stop = useSyncStore.subscribe(read);
      return () => {
        over = true;
        stop();
      };
    }, [kind, readJobs]),
  );
  return jobs;
}
