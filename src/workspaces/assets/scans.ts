import { ApiError, isRefusal } from '@/core/api';
import { dropJob, enqueueJob, markJobDone, type OutboxJob, readRefused, unsyncedJobs } from '@/core/outbox';
import { queue } from '@/core/queue';
import { currentSession } from '@/core/scope';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import { refusalText } from '@/ui/toldJobs';
import { fetchFaCount, type ScanResult, scanFaCount } from './counts';
import { faErr } from './errors';

export const SCAN_JOB = 'fa_count_scan';
const QUICK = 4000;
const PATIENT = 15_000;

export type ScanWrite = { count_id: string; code: string; scanned_at: string };
/** A scan that the server doesn't have yet. */
export type WaitingScan = {
  id: string;
  code: string;
  at: string;
  /** The server has refused it, and why. */
  refused: string | null;
};

/** Those of one count, the oldest first. */
export const scansOf = (count: string, jobs: readonly OutboxJob[]): WaitingScan[] =>
  jobs
    .flatMap(({ id, payload, status, last_error }) => {
      const { count_id, code, scanned_at }: ScanWrite = JSON.parse(payload);
      if (count_id !== count) return [];
      const refused = status === 'failed' ? refusalText(readRefused(last_error ?? ''), faErr) : null;
      return [{ id, code, at: scanned_at, refused }];
    })
    .reverse();

/** Whether an earlier try has reached the count, which may have been closed since. */
export const scanIsSettled = async ({ count_id, code }: Partial<ScanWrite>) =>
  (await fetchFaCount(String(count_id))).lines.some((line) => line.scanned_code === code);

/** Whether the same code waits already; `id` is the scan's own, once it is stored. */
async function isRepeated(count: string, code: string, id?: string) {
  const scans = scansOf(count, await unsyncedJobs(SCAN_JOB).catch(() => []));
  const first = scans.find((scan) => scan.code === code && scan.refused === null);
  return first !== undefined && first.id !== id;
}

/** The scan's id on this phone; null when it has no room left for it. */
async function keep(write: ScanWrite, about: string) {
  const id = randomUUID();
  try {
    await enqueueJob(id, SCAN_JOB, { ...write, kept: { about } });
    return id;
  } catch {
    return null;
  }
}

export type ScanOutcome =
  { is: 'done'; result: ScanResult } | { is: 'queued' } | { is: 'duplicate' } | { is: 'refused'; why: string };
/** Without an id the phone had no room for it. */
type Kept = { is: 'kept'; id: string | null };

const isTurnedDown = (e: unknown) => isRefusal(e) || (e instanceof ApiError && [408, 429].includes(e.status));
const isOffline = () => !useSyncStore.getState().online;

/**
 * Takes the codes of a count one after another. Each is on the phone as soon as it is read, and then goes to the server: at
 * once, or with the queue when there is no answer in time.
 */
export function countScanner(count: string) {
  const [inStore, inTurn] = [queue(), queue()];
  let read = 0;
  let silent = 0; // up to this one they were read while the server did not answer

  return (code: string, about: string): Promise<ScanOutcome> => {
    const session = currentSession();
    const mine = ++read;
    const write = { count_id: count, code, scanned_at: new Date().toISOString() };
    const stored = inStore(async (): Promise<ScanOutcome | Kept> => {
      if (!hasPerm(useAuthStore.getState().claims, 'fixed_assets.manage'))
        return { is: 'refused', why: i18n.t('mobile.common.no_right') };
      if (isOffline() && (await isRepeated(count, code))) return { is: 'duplicate' };
      return { is: 'kept', id: await keep(write, about) };
    });
    return inTurn(async () => {
      const kept = await stored;
      if (kept.is !== 'kept') return kept;
      const { id } = kept;
      const waits = id !== null && (isOffline() || mine <= silent);
      if (!waits && currentSession() === session) {
        try {
          const result = await timeLimit(id ? QUICK : PATIENT, (signal) => scanFaCount(count, code, signal));
          if (id) await markJobDone(id).catch(() => {}); // sent once more, it says the same
          return { is: 'done', result };
        } catch (e) {
          if (isTurnedDown(e)) {
            if (id) await dropJob(id).catch(() => {});
            return { is: 'refused', why: faErr(e, 'scan') };
          }
          silent = read;
        }
      }
      if (id === null) return { is: 'refused', why: i18n.t('mobile.fa.not_kept', { code }) };
      if (!(await isRepeated(count, code, id))) return { is: 'queued' };
      await dropJob(id).catch(() => {});
      return { is: 'duplicate' };
    });
  };
}
