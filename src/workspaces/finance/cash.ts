import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { fetchLocationMovements } from '@/core/company/moneyPlaces';
import { query } from '@/core/paths';
import { businessToday } from '@/ui/days';
import { joined } from '@/ui/format';
import { isSameMoney } from './money';

// ---------------------------------------------------------------- what there is and how it moved

export type CashBalances = { total: Amount; accounts: { account: string; balance: Amount }[] };
export const fetchCashBalances = () => api<CashBalances>('/cash/balances');

/** Rows are told apart by kind and id together. */
export type CashMovement = {
  id: string;
  kind: string;
  direction: 'in' | 'out';
  ts: string;
  account: string;
  amount: Amount;
};
export const fetchCashMovements = async (limit = 100) =>
  (await api<{ items: CashMovement[] }>(`/cash/movements${query({ limit })}`)).items;

type Sums = { opening: Amount; receipts: Amount; payments: Amount; closing: Amount };
export type CashBookLine = {
  entry_id: string;
  doc_no: string | null;
  memo: string | null;
  description: string | null;
  corr_accounts: string[];
  receipt: Amount;
  payment: Amount;
};
/** Made of the postings on the place's account, which other places may share. */
export type CashBookReport = Sums & {
  account_code: string;
  account_name: string;
  date_from: string;
  days: (Sums & { day: string; lines: CashBookLine[] })[];
};
export const fetchCashBook = (node: string, from: string, to: string) =>
  api<CashBookReport>(`/finance/cash-book${query({ cash_location_id: node, date_from: from, date_to: to })}`);

// ---------------------------------------------------------------- cash orders

/** Why money comes in, and why it goes out. */
export const CASH_IN_OPS = ['owner_topup', 'bank_to_cash', 'other_in'] as const;
export const CASH_OUT_OPS = ['expense', 'owner_withdrawal', 'cash_to_bank', 'other_out'] as const;
export type CashOp = (typeof CASH_IN_OPS | typeof CASH_OUT_OPS)[number];

export type CashOrder = {
  direction: 'in' | 'out';
  reason: CashOp;
  amount: number;
  reason_note: string | null;
  /** A shop. */
  location_id: string;
  expense_category_id: string | null;
  entry_date: string;
  /** The place that the money enters or leaves. */
  node: string;
};
export const createCashOrder = createsRecord({
  kind: 'cash_order',
  of: ({ node, direction, amount, entry_date }: CashOrder) => ({ id: node, direction, amount, from: entry_date }),
  // It stands under its own day or under today. All days between would fill the list before it comes to an earlier one.
  list: async ({ id, direction, amount, from }, signal) => {
    const days = [...new Set([from, businessToday()])];
    const rows = await Promise.all(days.map((day) => fetchLocationMovements(id, day, day, signal)));
    return rows.flat().filter((row) => row.flow === direction && isSameMoney(row.amount, amount));
  },
  same: () => false, // the place's moves don't tell whose they are
  name: ({ reason, created_by_name }) => joined(reason, created_by_name),
  send: ({ node, ...order }, signal) => {
    const place = order.direction === 'in' ? 'to_location_id' : 'from_location_id';
    return post<unknown>('/cash/adjustments', { ...order, account: 'cash', [place]: node }, { signal });
  },
});
