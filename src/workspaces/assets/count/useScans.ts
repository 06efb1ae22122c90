import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pendingOfAll } from '@/core/outbox';
import { useAuthStore } from '@/core/session';
import { refreshSyncCounts } from '@/core/syncStore';
import { toneOf } from '@/ui/theme';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { countScanner, SCAN_JOB, type ScanOutcome, scansOf } from '../scans';
import { countResultText } from '../texts';
import { RESULT_TONE } from './rules';
import type { Say } from './toast';

/** Whose scans of a count wait here, besides the user's own. */
function useOthers(count: string) {
  const me = useAuthStore(({ claims }) => claims?.sub);
  const jobs = useUnsentJobs(SCAN_JOB, pendingOfAll).filter(({ author }) => author && author !== me);
  const names = jobs.flatMap(({ payload }) => {
    const { count_id, kept } = JSON.parse(payload);
    return count_id === count ? [String(kept?.name ?? '?')] : [];
  });
  return names.length > 0 ? [...new Set(names)].join(', ') : null;
}

/** The codes that are read for a count, from the label to the server. `about`: what the count is called. */
export function useScans(count: string, about: string, reload: () => unknown, say: Say) {
  const { t } = useTranslation();
  const jobs = useUnsentJobs(SCAN_JOB);
  const others = useOthers(count);
  const listed = useRef(jobs);
  useEffect(() => {
    const moved = listed.current.some(({ id, status }) => !jobs.some((job) => job.id === id && job.status === status));
    listed.current = jobs;
    if (moved) reload(); // also after a refusal: a colleague may have closed the count
  }, [jobs, reload]);

  const [scan] = useState(() => countScanner(count));
  const [inHand, setInHand] = useState(0);
  const since = useRef({ read: false, found: false }); // since the last code in hand was done
  useEffect(() => {
    const { read, found } = since.current;
    if (inHand > 0 || !read) return;
    since.current = { read: false, found: false };
    refreshSyncCounts().catch(() => {});
    if (found) reload(); // a large count is a megabyte: not for each code
  }, [inHand, reload]);

  const tell = (code: string, outcome: ScanOutcome) => {
    if (outcome.is === 'queued') return say(t('mobile.fa.queued_one', { code }), 'blue');
    if (outcome.is === 'duplicate') return say(t('mobile.fa.already_queued', { code }), 'grey');
    if (outcome.is === 'refused') return say(outcome.why, 'red');
    const { asset_no, name, result } = outcome.result;
    since.current.found = true;
    const what = [asset_no || code, name].filter(Boolean).join(' ');
    say(`${what}: ${countResultText(result)}`, toneOf(RESULT_TONE, result));
  };
  const take = async (code: string) => {
    since.current.read = true;
    setInHand((n) => n + 1);
    tell(code, await scan(code, about));
    setInHand((n) => n - 1);
  };
  return { unsent: scansOf(count, jobs), others, inHand, take };
}
