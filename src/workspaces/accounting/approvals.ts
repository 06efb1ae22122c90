import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { type EntryStatus, fetchJournalEntry, type JournalEntry } from './entries';

/** What waits for a second person in the ledger, and what could not be posted. */
export type ApprovalQueue = { pending: JournalEntry[]; errors: JournalEntry[]; drafts: number };

const PATH = '/accounting/approvals';
export const fetchApprovals = (signal?: AbortSignal) => api<ApprovalQueue>(PATH, { signal });

/** What has come of the entries: how many went through, how many did not, and how many others had dealt with before. */
export type Outcome = { ok: number; failed: number; others: number };

const outcome = (ids: string[], entries: JournalEntry[], isFailed: (entry: JournalEntry) => boolean): Outcome => {
  const failed = entries.filter(isFailed).length;
  return { ok: entries.length - failed, failed, others: ids.length - entries.length };
};

const inBulk = (action: 'approve' | 'retry', from: EntryStatus) => {
  const send = changesState({
    kind: `journal_${action}`,
    decides: true,
    of: (ids: string[]) => [...ids].sort().join(),
    read: (ids, signal) => Promise.all(ids.split(',').map((id) => fetchJournalEntry(id, signal))),
    // None may be left where it was: another person can have taken one of them.
    reached: (entries) => entries?.every(({ status }) => status !== from) ?? false,
    send: async (ids, signal) =>
      outcome(
        ids,
        await post<JournalEntry[]>(`${PATH}/${action}`, { ids }, { signal }),
        ({ errors }) => errors?.length > 0,
      ),
  });
  return async (ids: string[]): Promise<Outcome> => {
    const there = await send(ids);
    // What a colleague has rejected meanwhile did not go through.
    return Array.isArray(there) ? outcome(ids, there, ({ status }) => status !== 'posted') : there!;
  };
};
export const approveEntries = inBulk('approve', 'pending_approval');
/** Posts them again. */
export const retryEntries = inBulk('retry', 'posting_error');
