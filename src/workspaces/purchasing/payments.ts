import type { Amount } from '@/core/amount';
import { api, fetchPage, isRefusal, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { type BalanceNode, fetchLocationBalances } from '@/core/company/moneyPlaces';
import { pathId } from '@/core/paths';
import { fetchPayable, type PayablePayment } from './payables';
import { fetchSuppliers } from './suppliers';

export type SupplierPayment = {
  id: string;
  supplier_id: string;
  supplier_name: string;
  created_at: string;
  /** Below 0 the supplier has paid back. */
  amount: Amount;
  status: string;
  cancelled_amount?: Amount | null;
  cancel_reason?: string | null;
  /** The payment that stands in place of this one since it was edited. */
  replaced_by_id?: string | null;
  is_advance: boolean;
  unapplied_amount?: Amount | null;
  payable_id?: string | null;
  payable_doc_no?: string | null;
  method: string;
  account: string;
  cash_location_id?: string | null;
  reference?: string | null;
  note?: string | null;
  currency_code?: string | null;
  amount_fc?: Amount | null;
  /** What an advance was used for. */
  advance_debts?: { payable_id: string; doc_no: string | null; amount: Amount }[];
};

const PATH = '/supplier-payments';
const one = (id: string) => `${PATH}/${pathId(id)}`;

const fetchRows = async (signal?: AbortSignal) =>
  (await api<{ items: Omit<SupplierPayment, 'supplier_name'>[] }>(`${PATH}?limit=200`, { signal })).items;

/** Without the suppliers' list they are there all the same, without names. */
export async function fetchSupplierPayments(offset: number) {
  const [page, suppliers] = await Promise.all([
    fetchPage<Omit<SupplierPayment, 'supplier_name'>>(PATH, offset, 200),
    fetchSuppliers().catch(() => []),
  ]);
  const names = new Map(suppliers.map(({ id, name }) => [id, name]));
  const named = (row: (typeof page.items)[number]) => ({ ...row, supplier_name: names.get(row.supplier_id) ?? '—' });
  return { ...page, items: page.items.map(named) };
}
export const fetchSupplierPayment = (id: string, signal?: AbortSignal) => api<SupplierPayment>(one(id), { signal });

export type SupplierPaymentPayload = {
  supplier_id: string;
  payable_id: string | null;
  amount: number;
  method: string;
  account: string;
  note: string | null;
  is_advance: boolean;
  doc_date: string;
};
type ToSupplier = SupplierPaymentPayload & {
  /** The supplier's name, to tell of it. */
  supplier?: string;
};
type Paid = Pick<PayablePayment, 'id' | 'amount' | 'method' | 'account' | 'note' | 'from_advance'> & {
  is_advance?: boolean;
};
/** On a debt or as an advance: one write, as the form may turn from one to the other after a lost answer. */
const pay = createsRecord({
  kind: 'supplier_payment',
  forOne: true,
  decides: true,
  of: ({ payable_id, supplier_id }: ToSupplier) => payable_id ?? { id: supplier_id },
  list: async (debt, signal): Promise<readonly Paid[]> =>
    typeof debt === 'string'
      ? ((await fetchPayable(debt, signal)).payments ?? [])
      : (await fetchRows(signal)).filter((row) => row.supplier_id === debt.id),
  same: (there, body) =>
    (body.payable_id ? !there.from_advance : there.is_advance === true) &&
    Number(there.amount) === body.amount &&
    there.method === body.method &&
    there.account === body.account &&
    (there.note || null) === body.note,
  name: (_, { supplier }) => supplier ?? '',
  send: ({ supplier: _, ...body }, signal) => post<void>(PATH, body, { signal }),
});
export const createSupplierPayment = (body: ToSupplier): Promise<unknown> => pay(body);
/** Before a debt or a supplier is shown: a payment that shows there is not in the way of the next one. */
export const settleDebtPayment = (payable: string) => pay.settle(payable);
export const settleAdvance = (supplier: string) => pay.settle({ id: supplier });

const isCancelled = (there: SupplierPayment | null) => there?.status === 'cancelled';
const cancel = changesState({
  kind: 'supplier_payment_cancel',
  decides: true,
  of: ({ id }: { id: string; reason: string }) => id,
  read: fetchSupplierPayment,
  reached: (there, { reason }) => isCancelled(there) && !there?.replaced_by_id && there?.cancel_reason === reason,
  send: ({ id, reason }, signal) => post<void>(`${one(id)}/cancel`, { reason }, { signal }),
});
export const cancelSupplierPayment = (id: string, reason: string) => cancel({ id, reason });

export type SupplierPaymentEdit = {
  reason: string;
  /** Written with two decimals. */
  amount: string;
  cash_location_id: string | null;
  reference: string | null;
  note: string | null;
  /** Null: the day stays. */
  doc_date: string | null;
};
const edit = changesState({
  kind: 'supplier_payment_edit',
  decides: true,
  of: ({ id }: { id: string; body: SupplierPaymentEdit }) => id,
  read: async (id, signal) => {
    const there = await fetchSupplierPayment(id, signal);
    return { ...there, next: there.replaced_by_id ? await fetchSupplierPayment(there.replaced_by_id, signal) : null };
  },
  // A colleague's correction is not this one.
  reached: (there, { body }) => {
    const next = there?.next;
    return (
      isCancelled(there) &&
      !!next &&
      [next.amount, next.amount_fc, next.cancelled_amount].some(
        (amount) => amount != null && Number(amount) === Number(body.amount),
      ) &&
      (next.reference || null) === body.reference &&
      (next.note || null) === body.note &&
      (!body.cash_location_id || next.cash_location_id === body.cash_location_id)
    );
  },
  send: ({ id, body }, signal) => post<void>(`${one(id)}/edit`, body, { signal }),
});
/** Cancels the payment and makes another in its place. */
export const editSupplierPayment = (id: string, body: SupplierPaymentEdit) => edit({ id, body });

/** Where money lies, but for what the owner has taken out. Who may not see it gets none; no answer is a failure. */
export async function fetchCashNodes(): Promise<BalanceNode[]> {
  try {
    return (await fetchLocationBalances()).filter((node) => node.kind !== 'owner_drawings');
  } catch (e) {
    if (isRefusal(e)) return [];
    throw e;
  }
}
