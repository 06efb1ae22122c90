import type { Amount } from '@/core/amount';
import { api, fetchAllPages, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { roundMoney } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { PostingError } from './posting';

export const ENTRY_STATUSES = [
  'draft',
  'pending_approval',
  'posted',
  'posting_error',
  'reversed',
  'cancelled',
] as const;
export type EntryStatus = (typeof ENTRY_STATUSES)[number];
export const ENTRY_TONE: Record<EntryStatus, Tone> = {
  draft: 'grey',
  pending_approval: 'orange',
  posted: 'green',
  posting_error: 'red',
  reversed: 'blue',
  cancelled: 'red',
};

export type JournalLine = {
  id: string;
  account_id: string;
  account_code: string;
  account_name: string;
  /** One side carries the amount, the other is 0. */
  debit: Amount;
  credit: Amount;
  description: string | null;
  /** Its analytic values, by the account's slots (1 to 3). */
  dims: { slot: number; value_id: string; type_name: string; label: string }[];
  cost_center_id?: string | null;
  cost_center_label?: string | null;
  project_id?: string | null;
  project_label?: string | null;
  campaign_id?: string | null;
  campaign_label?: string | null;
};
/** One double-entry document of the journal. */
export type JournalEntry = {
  id: string;
  doc_no: string | null;
  entry_date: string;
  memo: string | null;
  status: EntryStatus;
  /** The kind of document behind it; "manual" when it was written by hand. */
  ref_type: string | null;
  ref_doc_no: string | null;
  /** Why control accounts or a closed month were posted to. */
  reason: string | null;
  rejection_reason: string | null;
  errors: PostingError[];
  error_code?: string | null;
  error_message?: string | null;
  lines: JournalLine[];
  created_by_name: string | null;
  created_at: string | null;
  posted_by_name: string | null;
  posted_at: string | null;
  approved_by_name: string | null;
  reversal_of_id: string | null;
  reversed_by_id: string | null;
};

const PATH = '/accounting/journal';
const entry = (id: string) => `${PATH}/${pathId(id)}`;

export type JournalFilter = {
  q?: string;
  account_id?: string | null;
  status?: string | null;
  date_from?: string | null;
  date_to?: string | null;
};
const asked = ({ q = '', account_id, status, date_from, date_to }: JournalFilter) => ({
  q: q.trim(),
  account_id,
  status,
  date_from,
  date_to,
});
export const fetchJournal = (filter: JournalFilter = {}, offset = 0, limit = 25, signal?: AbortSignal) =>
  api<PageResult<JournalEntry>>(PATH + query({ limit, offset, ...asked(filter) }), { signal });
export const journalExportPath = (filter: JournalFilter) => `${PATH}/export.xlsx${query(asked(filter))}`;
export const fetchJournalEntry = (id: string, signal?: AbortSignal) => api<JournalEntry>(entry(id), { signal });

export type LineInput = {
  account_id: string;
  debit: number;
  credit: number;
  description: string | null;
  /** One for each slot of the account, in its order. */
  dims: (string | null)[];
  cost_center_id: string | null;
  project_id: string | null;
  campaign_id: string | null;
};
export type EntryInput = {
  entry_date: string;
  memo: string | null;
  reason: string | null;
  action: 'post' | 'draft';
  lines: LineInput[];
};
/** The server wants the reason for a closed month as a header, too. */
const because = ({ reason }: EntryInput) => ({
  headers: reason ? { 'X-Posting-Reason': encodeURIComponent(reason) } : undefined,
});
const sides = (lines: readonly { account_id: string; debit: Amount; credit: Amount }[]) =>
  lines
    .map(({ account_id, debit, credit }) => `${account_id} ${roundMoney(Number(debit) - Number(credit))}`)
    .sort()
    .join();
const isSame = (there: JournalEntry, sent: EntryInput) =>
  (there.memo || null) === (sent.memo || null) && sides(there.lines) === sides(sent.lines);

/** An entry by hand can still be changed. */
const OPEN: EntryStatus[] = ['draft', 'posting_error'];
const POSTED: EntryStatus[] = ['posted', 'reversed', 'pending_approval'];

const createEntry = createsRecord({
  kind: 'journal_entry',
  of: ({ entry_date, lines }: EntryInput) => ({ id: 'new', day: entry_date, account: lines[0]?.account_id }),
  list: ({ day, account }) =>
    fetchAllPages<JournalEntry>(PATH + query({ account_id: account, date_from: day, date_to: day }), 200),
  same: (there, sent) => there.ref_type === 'manual' && isSame(there, sent),
  send: (body, signal) => post<JournalEntry>(PATH, body, { signal, ...because(body) }),
});
const postEntry = changesState({
  kind: 'journal_post',
  decides: true,
  of: ({ id }: { id: string; body: EntryInput }) => id,
  read: fetchJournalEntry,
  reached: (there, { body }) => there !== null && POSTED.includes(there.status) && isSame(there, body),
  send: ({ id, body }, signal) => put<JournalEntry>(entry(id), body, { signal, ...because(body) }),
});
/** Without an id a new one. What it has come to stands in its status and errors. */
export const saveJournal = savesRecord(
  createEntry,
  async (id, body) =>
    body.action === 'post'
      ? ((await postEntry({ id, body })) as JournalEntry)
      : put<JournalEntry>(entry(id), body, because(body)),
  (found) => OPEN.includes((found as JournalEntry).status),
);

export type JournalAction = 'approve' | 'reject' | 'unpost' | 'reverse' | 'cancel';
type Act = { id: string; action: JournalAction; body?: { reason?: string | null; entry_date?: string } };
/** Where each action takes an entry. In another state it is a colleague who has decided. */
const TO: Record<JournalAction, EntryStatus[]> = {
  approve: ['posted', 'posting_error', 'reversed'],
  reject: ['draft'],
  unpost: ['draft'],
  reverse: ['reversed'],
  cancel: ['cancelled'],
};
const act = changesState({
  kind: 'journal_action',
  decides: true, // a colleague may have taken it elsewhere
  of: ({ id }: Act) => id,
  read: fetchJournalEntry,
  reached: (there, { action, body }) =>
    there !== null &&
    TO[action].includes(there.status) &&
    (action !== 'reject' || there.rejection_reason === body?.reason),
  send: ({ id, action, body }, signal) => post<JournalEntry>(`${entry(id)}/${action}`, body, { signal }),
});
export const journalAction = (id: string, action: JournalAction, body?: Act['body']) => act({ id, action, body });
