import type { Amount } from '@/core/amount';
import { api, del, isRefusal, type PageResult, post, put } from '@/core/api';
import { pathId, query } from '@/core/paths';
import { timeLimit } from '@/core/timeLimit';

const LONGEST = 30_000;
/** Books money. Its sheet stays open until there is an answer, so the wait for one has an end. */
const book = (path: string, body: object) => timeLimit(LONGEST, (signal) => post<void>(path, body, { signal }));

// ---------------------------------------------------------------- opening debts

/** How many days past due an opening debt is. */
export const OPENING_BUCKETS = ['d0_30', 'd31_60', 'd61_90', 'd90'] as const;
export type OpeningBucket = (typeof OPENING_BUCKETS)[number];

export type OpeningDebtInput = {
  customer_id: string;
  amount: string;
  invoice_date: string | null;
  due_date: string | null;
};
export const createOpeningDebt = ({ customer_id, amount, invoice_date, due_date }: OpeningDebtInput) =>
  post<void>('/receivables', { customer_id, amount, invoice_date, due_date, notes: 'Opening balance' });
export type OpeningBucketsInput = { customer_id: string; as_of: string | null } & Record<OpeningBucket, string | null>;
export const createOpeningBuckets = (input: OpeningBucketsInput) => post<void>('/receivables/opening-buckets', input);

// ---------------------------------------------------------------- advances and what they pay

export const ADVANCE_METHODS = ['cash', 'card', 'm10', 'birbank', 'transfer'] as const;
export const ADVANCE_ACCOUNTS = ['cash', 'bank'] as const;
export type AdvanceInput = {
  customer_id: string;
  amount: number;
  method: (typeof ADVANCE_METHODS)[number];
  account: (typeof ADVANCE_ACCOUNTS)[number];
  note: string | null;
  doc_date: string;
};
export const takeAdvance = (input: AdvanceInput) => book('/customer-payments', input);

export type UnallocatedPayment = {
  id: string;
  doc_no: string | null;
  created_at: string;
  amount: Amount;
  available_balance: Amount;
};
export const fetchUnallocatedPayments = (customerId: string) =>
  api<UnallocatedPayment[]>(`/customers/${pathId(customerId)}/payments?only_unallocated=true`);

export type UnpaidInvoice = {
  id: string;
  doc_no: string | null;
  amount: Amount;
  paid_amount: Amount;
  due_date: string | null;
};
export const fetchOpenReceivables = async (customerId: string) =>
  (
    await api<PageResult<UnpaidInvoice>>(
      `/receivables${query({ status: 'outstanding', customer_id: customerId, limit: 200 })}`,
    )
  ).items;

export type ReceiptAllocation = { receivable_id: string; amount: number };
export const allocatePayment = (paymentId: string, allocations: ReceiptAllocation[]) =>
  book(`/customer-payments/${pathId(paymentId)}/allocate`, { allocations });

// ---------------------------------------------------------------- advances from before the company used the system

export type OpeningAdvanceInput = {
  customer_ref: string;
  amount: string;
  date: string;
  note: string | null;
  reference: string | null;
  external_ref: string | null;
};
export type OpeningAdvance = {
  id: string;
  doc_no: string | null;
  status: 'draft' | 'posted' | 'reversed';
  customer_id: string;
  customer_name: string | null;
  customer_no: string | null;
  date: string;
  amount: Amount;
  note: string | null;
  reference: string | null;
  external_ref: string | null;
  /** The part that has been used. */
  applied: Amount;
  /** `shelf` is the value of the goods on deposit, `net` the balance with it. */
  customer_now: { balance: Amount; shelf: Amount; net: Amount } | null;
  created_at: string;
  created_by_name: string | null;
  posted_at: string | null;
  posted_by_name: string | null;
  payment_doc_no: string | null;
  reversed_at: string | null;
  reversed_by_name: string | null;
  reversal_reason: string | null;
  journals: { doc_no: string | null; date: string }[];
};
export type OpeningAdvanceFilters = {
  q?: string;
  status?: string;
  date_from?: string;
  date_to?: string;
  customer_id?: string;
};
type Told = { code: string; message: string };
export type OpeningAdvancePreview = {
  ok: boolean;
  errors: Told[];
  warnings: Told[];
  items: {
    balance_before: Amount;
    balance_after: Amount;
    shelf_value: Amount;
    net_before: Amount;
    net_after: Amount;
  }[];
};

const OPENING = '/customers/opening-advances';
const opening = (id: string) => `${OPENING}/${pathId(id)}`;

export const listOpeningAdvances = (f: OpeningAdvanceFilters, offset: number, limit = 50) =>
  api<PageResult<OpeningAdvance> & { amount: Amount }>(
    OPENING +
      query({
        limit,
        offset,
        q: f.q,
        status: f.status,
        date_from: f.date_from,
        date_to: f.date_to,
        customer_id: f.customer_id,
      }),
  );
export const fetchOpeningAdvance = (id: string) => api<OpeningAdvance>(opening(id));
/** Tells what a posting would do, and saves nothing. */
export const previewOpeningAdvance = (input: OpeningAdvanceInput) =>
  post<OpeningAdvancePreview>(`${OPENING}?dry_run=true&post=true`, input);
/** Nothing saved: a document with the same `external_ref` was posted before. */
export const createOpeningAdvance = (input: OpeningAdvanceInput, andPost: boolean) =>
  post<{ saved: { id: string }[] }>(`${OPENING}?post=${andPost}`, input);
export const updateOpeningAdvance = (id: string, input: OpeningAdvanceInput) => put<OpeningAdvance>(opening(id), input);
/** Without an answer, the document itself tells whether it has been done. */
async function moveOn(id: string, status: OpeningAdvance['status'], path: string, body?: unknown) {
  try {
    await post(opening(id) + path, body);
  } catch (e) {
    const now = isRefusal(e) ? null : await fetchOpeningAdvance(id).catch(() => null);
    if (now?.status !== status) throw e;
  }
}
export const postOpeningAdvance = (id: string) => moveOn(id, 'posted', '/post');
export const reverseOpeningAdvance = (id: string, reason: string) => moveOn(id, 'reversed', '/reverse', { reason });
export const deleteOpeningAdvance = (id: string) => del<void>(opening(id));
