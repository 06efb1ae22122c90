import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { tellJob } from '@/ui/toldJobs';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { AVTO_WRITES } from '../unsent';

const told = new Set<string>();

/**
 * What was done at the cars and still waits to be sent. What the server has refused is told once, on whichever screen is
 * open, and the screen is read again: it still shows that as done. So it is once all has been sent.
 */
export function useQueue(reload: () => unknown) {
  const { t } = useTranslation();
  const jobs = [...useUnsentJobs('avto_timer'), ...useUnsentJobs('avto_inspection')];
  const pending = jobs.filter(({ status }) => status === 'pending');
  const waited = useRef(false);
  useEffect(() => {
    const refused = jobs.filter(({ id, status }) => status === 'failed' && !told.has(id));
    for (const job of refused) {
      told.add(job.id);
      const { title, reason } = tellJob(AVTO_WRITES, job);
      tell(title, t('mobile.avto.not_saved', { msg: reason }));
    }
    const isSent = waited.current && pending.length === 0;
    waited.current = pending.length > 0;
    if (refused.length > 0 || isSent) reload();
  });
  return pending;
}
