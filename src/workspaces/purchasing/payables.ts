import type { Amount } from '@/core/amount';
import { api, fetchPage, post, put } from '@/core/api';
import { changesState, changesTotals } from '@/core/booked';
import { pathId } from '@/core/paths';

export type PayableStatus = 'open' | 'partial' | 'paid' | 'cancelled' | 'on_hold';

/** What the company owes for one document. What is left of it is `amount` less `paid_amount`. */
export type Payable = {
  id: string;
  doc_no?: string | null;
  status: PayableStatus;
  /** Shown in place of `status`. */
  display_status?: string | null;
  supplier_id: string;
  supplier_name: string | null;
  /** What made the debt: "purchase_return", "manual", or a purchase order. */
  ref_type: string;
  ref_id?: string | null;
  ref_doc_no?: string | null;
  /** The order behind a return. */
  linked_po_id?: string | null;
  linked_po_doc_no?: string | null;
  grn_no?: string | null;
  invoice_no?: string | null;
  invoice_amount?: Amount | null;
  amount: Amount;
  paid_amount: Amount;
  /** Null for manats. */
  currency_code?: string | null;
  invoice_date?: string | null;
  due_date?: string | null;
  notes?: string | null;
  payments?: PayablePayment[];
};

export type PayablePayment = {
  /** A payment to the supplier. */
  id: string;
  created_at: string;
  amount: Amount;
  cancelled_amount?: Amount | null;
  status: string;
  from_advance?: boolean;
  method?: string | null;
  account?: string | null;
  note?: string | null;
  cancel_reason?: string | null;
};

const payable = (id: string) => `/payables/${pathId(id)}`;

export const fetchPayables = (offset: number) => fetchPage<Payable>('/payables', offset, 200);
export const fetchPayable = (id: string, signal?: AbortSignal) => api<Payable>(payable(id), { signal });

export type PayableFacts = { invoice_date: string | null; due_date: string | null; notes: string | null };
export const updatePayable = (id: string, body: PayableFacts) => put<void>(payable(id), body);

const changeStatus = changesState({
  kind: 'payable_status',
  decides: true,
  of: ({ id }: { id: string; status: 'on_hold' | 'open' | 'cancelled' }) => id,
  read: fetchPayable,
  // Released, a debt that is paid in part is "partial" again.
  reached: (there, { status }) =>
    there !== null && (there.status === status || (status === 'open' && there.status === 'partial')),
  send: ({ id, status }, signal) => put<void>(`${payable(id)}/status`, { status }, { signal }),
});
export const setPayableStatus = (id: string, status: 'on_hold' | 'open' | 'cancelled') => changeStatus({ id, status });

type Applied = { advance: string; payable_id: string; amount: number };
const advancePath = (id: string) => `/supplier-payments/${pathId(id)}`;
const applyAdvance = changesTotals({
  kind: 'supplier_advance_applied',
  decides: true,
  of: ({ advance, payable_id }: Applied) => ({ id: payable_id, advance }),
  // The advance tells on which debts it was put; the debt has other payments, too.
  read: ({ advance }, signal) =>
    api<{ advance_debts?: { payable_id: string; amount: Amount }[] }>(advancePath(advance), { signal }),
  totals: ({ advance_debts = [] }) => {
    const put: Record<string, number> = {};
    for (const { payable_id, amount } of advance_debts) put[payable_id] = (put[payable_id] ?? 0) + Number(amount);
    return put;
  },
  change: ({ payable_id, amount }) => ({ [payable_id]: amount }),
  send: ({ advance, payable_id, amount }, signal) =>
    post<void>(`${advancePath(advance)}/apply`, { payable_id, amount }, { signal }),
});
export const applySupplierAdvance = (advance: string, payable_id: string, amount: number) =>
  applyAdvance({ advance, payable_id, amount });
export const settleAppliedAdvance = (payable: string) => applyAdvance.settle({ id: payable, advance: '' });
