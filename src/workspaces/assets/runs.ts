import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { isSameAmount } from './texts';

export type RunRow = {
  asset_id: string;
  asset_no: string;
  name: string;
  amount: Amount;
  expense_account_code?: string | null;
  expense_account?: string | null;
  cost_center?: string | null;
  nbv_before: Amount;
  nbv_after: Amount;
  difference: Amount;
};
export type RunPosting = {
  id: string;
  /** 1 is the month's own posting, the others are adjustments. */
  seq: number;
  total: Amount;
  created_at: string;
  journal_entry_id?: string | null;
  doc_no: string;
};
/** The depreciation of one month. */
export type FaRun = {
  asset_count: number;
  total: Amount;
  status: 'preview' | 'posted';
  /** What a posted month lacks against the figures of now. */
  difference: Amount;
  can_post: boolean;
  /** The code of what keeps the month from being posted, and the month to post first. */
  blocked?: string | null;
  expected_period?: string | null;
  lock: 'open' | 'soft' | 'hard' | 'closed';
  rows: RunRow[];
  excluded: { asset_id: string; asset_no: string; name: string; reason: string }[];
  runs: RunPosting[];
};

const PATH = '/fixed-assets/runs';
/** "2026-03" lies under "/2026/3". */
const at = (month: string, end = '') => `${PATH}/${Number(month.slice(0, 4))}/${Number(month.slice(5, 7))}${end}`;

/** The first month that is not posted yet. */
export const fetchNextRun = async () => (await api<{ next_period?: string | null }>(PATH)).next_period ?? null;
export const fetchFaRun = (month: string, signal?: AbortSignal) => api<FaRun>(at(month), { signal });
export const runExcel = (month: string) => at(month, '/export.xlsx');

type Posted = { preview: FaRun; result: { posted: boolean; doc_no?: string | null } };
const postRun = createsRecord({
  kind: 'depreciation_run',
  of: ({ month }: { month: string; total: Amount }) => month,
  list: async (month, signal) => (await fetchFaRun(month, signal)).runs,
  same: (there, { total }) => isSameAmount(there.total, total),
  send: ({ month }, signal) => post<Posted>(at(month, '/post'), undefined, { signal }),
  limit: 60_000, // thousands of assets
  goesOn: () => true,
});
/** Posts a month, or the difference of a posted one: `total`, as the user has agreed to it. */
export async function postFaRun(month: string, total: Amount): Promise<Posted['result']> {
  const answer = await postRun({ month, total });
  return 'result' in answer ? answer.result : { posted: true, doc_no: answer.doc_no };
}
