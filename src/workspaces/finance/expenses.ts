import type { Amount } from '@/core/amount';
import { api, type PageResult, patch, post } from '@/core/api';
import { changesState } from '@/core/booked';
import { query } from '@/core/paths';
import { numberOf, roundMoney } from '@/ui/numbers';
import { type DocRow, keepsDrafts } from './drafts';

/** Paid later, from a desk, from a bank account, or by an employee. */
export const EXPENSE_METHODS = ['ap', 'cash', 'bank', 'accountable'] as const;
export type ExpenseMethod = (typeof EXPENSE_METHODS)[number];
export const EXPENSE_STATUSES = ['draft', 'posted', 'cancelled'] as const;
export type ExpenseStatus = (typeof EXPENSE_STATUSES)[number];

/** A part of the net amount. */
export type ExpenseLineInput = {
  cost_center_id: string | null;
  project_id: string | null;
  amount: string;
  description: string | null;
  campaign_id: string | null;
  crm_ad_id: string | null;
};
/** What is saved. Amounts are written with two decimals. */
export type ExpenseInput = {
  doc_date: string;
  category_id: string | null;
  supplier_id: string | null;
  payment_method: ExpenseMethod;
  cash_location_id: string | null;
  employee_id: string | null;
  vat_rate: string;
  net_amount: string;
  invoice_no: string | null;
  due_date: string | null;
  memo: string | null;
  contract_id: string | null;
  /** Null: the category's account. */
  account_id: string | null;
  /** Sent back as it came. */
  tender: unknown;
  eqaime_serial: string | null;
  campaign_id: string | null;
  crm_ad_id: string | null;
  lines: ExpenseLineInput[];
  /** "post" saves and posts at once. */
  action: 'draft' | 'post';
};

export type ExpenseRow = DocRow & {
  status: ExpenseStatus;
  doc_date: string;
  supplier_name: string | null;
  category_name: string | null;
  payment_method: ExpenseMethod;
};
export type Expense = Omit<ExpenseInput, 'action' | 'lines'> &
  ExpenseRow & {
    vat_amount: Amount;
    cash_location_name: string | null;
    employee_name: string | null;
    contract_number: string | null;
    campaign_name: string | null;
    lines?: (ExpenseLineInput & { id: string })[] | null;
    /** The debt to the supplier that it has opened. */
    payable_id: string | null;
    cancel_reason: string | null;
    /** The draft that was made of it for correction. */
    replaced_by_id: string | null;
  };

/** The VAT on a net amount and the two together. */
export function vatOf(net: number, rate: Amount) {
  const vat = roundMoney((net * numberOf(rate)) / 100);
  return { vat, total: roundMoney(net + vat) };
}

const PATH = '/finance/expenses';
const documents = keepsDrafts<Expense, ExpenseInput>({
  kind: 'expense',
  path: PATH,
  totalOf: ({ net_amount, vat_rate }) => vatOf(numberOf(net_amount), vat_rate).total,
});
const { one } = documents;

export type DocFilter<S extends string> = { q?: string; status?: S | null };
export const fetchExpenses = ({ q = '', status }: DocFilter<ExpenseStatus> = {}, offset = 0, limit = 30) =>
  api<PageResult<ExpenseRow>>(PATH + query({ limit, offset, q: q.trim(), status }));
export const fetchExpense = documents.fetchOne;
/** Without an id a new one. */
export const saveExpense = documents.save;
export const postExpense = documents.post;

type Cancelled = { id: string; body?: { reason: string; make_copy: boolean } };
const cancel = changesState({
  kind: 'expense_cancel',
  decides: true,
  of: ({ id }: Cancelled) => id,
  read: fetchExpense,
  reached: (there, { body }) =>
    there?.status === 'cancelled' &&
    Boolean(there.replaced_by_id) === !!body?.make_copy &&
    (!body || there.cancel_reason === body.reason),
  send: ({ id, body }, signal) => post<Expense>(`${one(id)}/cancel`, body, { signal }),
});
/** A draft. */
export const cancelExpense = async (id: string) => (await cancel({ id })) as Expense;
/** A posted one. Gives the id of the expense to go on with: for a correction the new draft. */
export async function cancelPostedExpense(id: string, reason: string, correct: boolean): Promise<string> {
  const there = (await cancel({ id, body: { reason, make_copy: correct } })) as Expense;
  return there.replaced_by_id ?? there.id;
}

/** Charges the whole expense, or one of its lines, to a campaign; null to none. Sent again it says the same. */
export const setExpenseCampaign = (id: string, line_id: string | null, campaign_id: string | null) =>
  patch<Expense>(`${one(id)}/campaign`, { line_id, campaign_id });
