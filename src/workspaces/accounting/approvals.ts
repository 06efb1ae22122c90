import { api, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId } from '@/core/paths';
import type { PartyBankAccount } from '@/workspaces/finance/parties';
import { type EntryStatus, fetchJournalEntry, type JournalEntry } from './entries';

/** What waits for a second person in the ledger, and what could not be posted. */
export type ApprovalQueue = { pending: JournalEntry[]; errors: JournalEntry[]; drafts: number };

const PATH = '/accounting/approvals';
export const fetchApprovals = (signal?: AbortSignal) => api<ApprovalQueue>(PATH, { signal });

/** What has come of the entries: how many went through, and how many did not. */
export type Outcome = { ok: number; failed: number };

const outcome = (entries: JournalEntry[], isFailed: (entry: JournalEntry) => boolean): Outcome => {
  const failed = entries.filter(isFailed).length;
  return { ok: entries.length - failed, failed };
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
      outcome(await post<JournalEntry[]>(`${PATH}/${action}`, { ids }, { signal }), ({ errors }) => errors?.length > 0),
  });
  return async (ids: string[]): Promise<Outcome> => {
    const there = await send(ids);
    // What a colleague has rejected meanwhile did not go through.
    return Array.isArray(there) ? outcome(there, ({ status }) => status !== 'posted') : there!;
  };
};
export const approveEntries = inBulk('approve', 'pending_approval');
/** Posts them again. */
export const retryEntries = inBulk('retry', 'posting_error');

/** The bank account of a counterparty that a second person has to approve. */
export type PendingBankAccount = Pick<PartyBankAccount, 'id' | 'iban' | 'bank_name' | 'currency_code'> & {
  party_name: string;
  created_at: string;
};
export const fetchPendingBanks = (signal?: AbortSignal) =>
  api<PendingBankAccount[]>('/finance/bank-accounts/pending', { signal });

type Decision = { id: string; decision: 'approve' | 'reject' };
const decide = changesState({
  kind: 'bank_account_decision',
  decides: true,
  of: ({ id }: Decision) => id,
  read: (_, signal) => fetchPendingBanks(signal),
  reached: (pending, { id }) => pending !== null && !pending.some((one) => one.id === id),
  send: ({ id, decision }, signal) =>
    post<unknown>(`/finance/bank-accounts/${pathId(id)}/${decision}`, undefined, { signal }),
});
export const decideBank = (id: string, decision: Decision['decision']) => decide({ id, decision });
