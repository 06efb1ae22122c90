import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import type { PayAccount } from '@/core/company/payAccounts';
import { pathId } from '@/core/paths';
import { bakuDay } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { isSameMoney } from './money';
import { fetchCustomerReceipt, receiptsOf } from './receipts';

export type BusinessPaymentLine = {
  /** The branch's own receipt. */
  payment_id: string;
  branch_customer_id: string;
  branch_name: string | null;
  branch_no: string | null;
  doc_no: string | null;
  zone: string | null;
  amount: Amount;
  /** What of it has closed debts; the rest is an advance. */
  applied: Amount;
  advance: Amount;
};
/** Money from a business that was split over its branches. */
export type BusinessPayment = {
  id: string;
  doc_no: string | null;
  business_customer_id: string;
  business_name: string | null;
  amount: Amount;
  method: PayAccount;
  /** Null: the general account of the method. */
  cash_location_id: string | null;
  cash_location_name: string | null;
  reference_no: string | null;
  received_by_name: string | null;
  user_name: string | null;
  note: string | null;
  created_at: string;
  /** "cancelled", or it counts. */
  status: string;
  cancel_reason: string | null;
  cancelled_at: string | null;
  cancelled_by_name: string | null;
  edit_count: number | null;
  edited_at: string | null;
  edited_by_name: string | null;
  edit_reason: string | null;
  lines: BusinessPaymentLine[];
};

const PATH = '/business-payments';
const one = (id: string) => `${PATH}/${pathId(id)}`;
export const fetchBusinessPayment = (id: string, signal?: AbortSignal) => api<BusinessPayment>(one(id), { signal });

/** Amounts are written with two decimals. */
type Fields = {
  amount: string;
  method: PayAccount;
  cash_location_id: string | null;
  reference_no: string | null;
  /** Null: the user. */
  received_by: string | null;
  note: string | null;
  splits: { branch_customer_id: string; amount: string }[];
};
export type NewBusinessPayment = Fields & { business_customer_id: string; doc_date: string };
/** Without a date the day stays. */
export type BusinessPaymentEdit = Fields & { reason: string; doc_date: string | null };

type Taken = { body: NewBusinessPayment; branch: string | null };
const take = createsRecord({
  kind: 'business_payment',
  decides: true,
  of: ({ body, branch }: Taken) => ({
    id: body.business_customer_id,
    name: branch,
    amount: numberOf(body.splits[0]?.amount),
    from: body.doc_date,
  }),
  // The first branch's receipt tells of the payment that it is a share of.
  list: async (branch, signal) => {
    const rows = (await receiptsOf(branch, signal)).filter((row) => isSameMoney(row.amount, branch.amount));
    const receipts = await Promise.all(rows.map(({ id }) => fetchCustomerReceipt(id, signal)));
    const ids = receipts.flatMap(({ business_payment_id }) => business_payment_id ?? []);
    return Promise.all([...new Set(ids)].map((id) => fetchBusinessPayment(id, signal)));
  },
  same: (there, { body }) =>
    there.business_customer_id === body.business_customer_id &&
    isSameMoney(there.amount, body.amount) &&
    there.method === body.method &&
    (there.reference_no || null) === body.reference_no,
  send: ({ body }, signal) => post<{ id: string; doc_no: string | null }>(PATH, body, { signal }),
});
/** `branchName`: of the first branch that gets a share. */
export const createBusinessPayment = (
  body: NewBusinessPayment,
  branchName: string | null,
): Promise<Pick<BusinessPayment, 'id' | 'doc_no'>> => take({ body, branch: branchName });

const edit = changesState({
  kind: 'business_payment_edit',
  decides: true,
  of: ({ id }: { id: string; body: BusinessPaymentEdit }) => id,
  read: fetchBusinessPayment,
  // A colleague's correction is not this one.
  reached: (there, { body }) =>
    there?.edit_reason === body.reason &&
    isSameMoney(there.amount, body.amount) &&
    there.method === body.method &&
    (there.reference_no || null) === body.reference_no &&
    (there.note || null) === body.note &&
    (!body.cash_location_id || there.cash_location_id === body.cash_location_id) &&
    (!body.doc_date || bakuDay(there.created_at) === body.doc_date) &&
    there.lines.length === body.splits.length &&
    body.splits.every((split) =>
      there.lines.some(
        (line) => line.branch_customer_id === split.branch_customer_id && isSameMoney(line.amount, split.amount),
      ),
    ),
  send: ({ id, body }, signal) => post<unknown>(`${one(id)}/edit`, body, { signal }),
});
export const editBusinessPayment = (id: string, body: BusinessPaymentEdit) => edit({ id, body });

const cancel = changesState({
  kind: 'business_payment_cancel',
  decides: true,
  of: ({ id }: { id: string; reason: string }) => id,
  read: fetchBusinessPayment,
  reached: (there, { reason }) => there?.status === 'cancelled' && there.cancel_reason === reason,
  send: ({ id, reason }, signal) => post<unknown>(`${one(id)}/cancel`, { reason }, { signal }),
});
export const cancelBusinessPayment = (id: string, reason: string) => cancel({ id, reason });
