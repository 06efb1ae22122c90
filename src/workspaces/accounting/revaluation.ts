import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';

// What debts and money in other currencies are worth, and what has been gained or lost by the rates.

/** One is told from another by type and id together. */
export type FxOpenItem = {
  item_type: 'receivable' | 'payable' | 'cash';
  item_id: string;
  party_name: string | null;
  doc_no: string | null;
  currency_code: string;
  open_fc: Amount;
  booked_azn: Amount;
  rate: Amount;
  new_azn: Amount;
  /** Above 0 it is a gain. */
  diff_azn: Amount;
};
export type FxOpenItems = {
  items: FxOpenItem[];
  total_gain: Amount;
  total_loss: Amount;
  /** The revaluation that has been posted for that day. */
  posted_run_id: string | null;
};
type OpenFilter = { on?: string | null; item_type?: 'receivable' | 'payable' | null; party_id?: string | null };
export const fetchFxOpenItems = ({ on, item_type, party_id }: OpenFilter = {}) =>
  api<FxOpenItems>(`/fx/open-items${query({ on, item_type, party_id })}`);

export type FxCashBalance = {
  id: string;
  name: string;
  account_code: string;
  currency_code: string;
  open_fc: Amount;
  booked_azn: Amount;
  /** Null on a day without one. */
  rate: Amount | null;
  azn_at_rate: Amount | null;
};
export const fetchFxCashBalances = (on?: string | null) => api<FxCashBalance[]>(`/fx/cash-balances${query({ on })}`);

export type FxRevaluationRun = {
  id: string;
  doc_no: string | null;
  run_date: string;
  /** When it was taken back by itself. */
  reverse_date: string;
  created_by_name: string | null;
  total_gain: Amount;
  total_loss: Amount;
  /** Only when it is read alone. */
  lines?: FxOpenItem[];
};
const RUNS = '/fx/revaluations';
export const fetchFxRuns = (signal?: AbortSignal) => api<FxRevaluationRun[]>(RUNS, { signal });
export const fetchFxRun = (id: string) => api<FxRevaluationRun>(`${RUNS}/${pathId(id)}`);
const revalue = createsRecord({
  kind: 'fx_revaluation',
  of: (day: string) => day,
  list: async (day, signal) => (await fetchFxRuns(signal)).filter((run) => run.run_date === day),
  same: () => true,
  send: (run_date, signal) => post<FxRevaluationRun>(RUNS, { run_date }, { signal }),
});
export const postFxRevaluation: (day: string) => Promise<FxRevaluationRun> = revalue;

/** One is told from another by kind and id together. */
export type FxDifference = {
  kind: 'realized' | 'unrealized' | 'unrealized_reversal';
  id: string;
  date: string;
  side: 'customer' | 'supplier' | 'cash';
  party_name: string | null;
  debt_doc_no: string | null;
  money_doc_no: string | null;
  currency_code: string;
  amount_fc: Amount;
  doc_rate: Amount | null;
  rate: Amount;
  diff_azn: Amount;
};
/** Losses are above 0 too. */
export type FxDifferences = Record<
  'realized_gain' | 'realized_loss' | 'unrealized_gain' | 'unrealized_loss',
  Amount
> & {
  by_currency: Record<string, Amount>;
  rows: FxDifference[];
};
export type FxDiffFilter = {
  date_from?: string | null;
  date_to?: string | null;
  currency?: string | null;
  side?: 'customer' | 'supplier' | null;
};
export const fxDiffQuery = ({ date_from, date_to, currency, side }: FxDiffFilter) =>
  query({ date_from, date_to, currency, side });
export const fetchFxDifferences = (filter: FxDiffFilter) => api<FxDifferences>(`/fx/differences${fxDiffQuery(filter)}`);
export const fxDiffExportPath = (filter: FxDiffFilter) => `/fx/differences.xlsx${fxDiffQuery(filter)}`;
