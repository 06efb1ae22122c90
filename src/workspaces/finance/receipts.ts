import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import type { MoneyNode } from '@/core/company/moneyPlaces';
import type { PayAccount } from '@/core/company/payAccounts';
import { pathId, query } from '@/core/paths';
import { businessToday } from '@/ui/days';
import { joined } from '@/ui/format';
import type { PayMethod } from '@/workspaces/customers/receivables';
import type { CustomerProfile } from '@/workspaces/customers/records';
import { isSameMoney } from './money';

// ---------------------------------------------------------------- what a customer has paid

export const RECEIPT_SOURCES = ['office', 'count', 'delivery'] as const;
export type ReceiptSource = (typeof RECEIPT_SOURCES)[number];

export type ReceiptRow = {
  id: string;
  customer_name: string | null;
  amount: Amount;
  at: string;
  doc_no: string | null;
  /** The numbers of the orders that the money paid. */
  orders: string[];
  method: PayAccount;
  /** Null: the general account of the method. */
  cash_location_id: string | null;
  /** The name of the place, or the method without one. */
  where: string;
  received_by_name: string | null;
  reference_no: string | null;
  source: ReceiptSource;
  /** The count in a customer's shop at which it was taken. */
  count_no: string | null;
  status: string;
};
export type ReceiptList = {
  rows: ReceiptRow[];
  totals: {
    total: Amount;
    count: number;
    cash: Amount;
    cash_desk_balance: Amount;
    bank: Amount;
    from_counts: Amount;
    from_counts_by_person: { name: string; amount: Amount }[];
  };
};
export type ReceiptFilter = {
  date_from?: string;
  date_to?: string;
  q?: string;
  method?: PayMethod | null;
  cash_location_id?: string | null;
  /** A collector. */
  received_by?: string | null;
  source?: ReceiptSource | null;
};

const asked = (f: ReceiptFilter) =>
  query({
    date_from: f.date_from,
    date_to: f.date_to,
    q: f.q?.trim(),
    method: f.method,
    cash_location_id: f.cash_location_id,
    received_by: f.received_by,
    source: f.source,
  });
export const fetchReceipts = (filter: ReceiptFilter, signal?: AbortSignal) =>
  api<ReceiptList>(`/ar/receipts${asked(filter)}`, { signal });
export const receiptsExportPath = (filter: ReceiptFilter) => `/ar/receipts.xlsx${asked(filter)}`;

/** One payment of a customer. A correction replaces it by another one. */
export type CustomerReceipt = {
  id: string;
  doc_no: string | null;
  customer_id: string;
  customer_name: string | null;
  amount: Amount;
  method: PayAccount;
  /** Null: the general account of the method. */
  cash_location_id: string | null;
  cash_location_name: string | null;
  reference_no: string | null;
  note: string | null;
  /** "cancelled", or it counts. */
  status: string;
  cancel_reason: string | null;
  /** What it was before it was cancelled. */
  cancelled_amount: Amount | null;
  replaced_by_id: string | null;
  /** The payment of a business of which this is a branch's share. */
  business_payment_id: string | null;
  created_at: string;
};

const PAYMENTS = '/customer-payments';
const payment = (id: string) => `${PAYMENTS}/${pathId(id)}`;
export const fetchCustomerReceipt = (id: string, signal?: AbortSignal) => api<CustomerReceipt>(payment(id), { signal });
export const receiptPdfPath = (id: string) => `${payment(id)}/receipt.pdf`;

// ---------------------------------------------------------------- a new one

/** Where customers' money can go. */
export type PayDesk = Pick<MoneyNode, 'id' | 'name' | 'kind'>;
export const fetchPayDesks = () => api<PayDesk[]>('/ar/pay-desks');

export const fetchPayCustomer = (id: string) => api<CustomerProfile>(`/customers/${pathId(id)}`);

/** The ids of the debts under one contract. */
export const fetchContractOpenItems = async (customer: string, contract: string) => {
  const asked = query({ kind: 'ar', party_id: customer, contract_id: contract });
  return new Set((await api<{ id: string }[]>(`/finance/open-items${asked}`)).map(({ id }) => id));
};

type Money =
  | { amount: number; currency_code?: undefined }
  /** Without a rate the server takes the one of the document date. */
  | { currency_code: string; amount_fc: number; fx_rate: number | null };
export type NewReceipt = Money & {
  customer_id: string;
  method: PayAccount;
  note: string | null;
  cash_location_id: string | null;
  reference_no: string | null;
  /** Null: the user. */
  received_by: string | null;
  contract_id: string | null;
  doc_date: string;
  /** Without them the server pays the oldest debts first. */
  allocations?: { receivable_id: string; amount: number }[];
};
/** How a customer's payments show in the list, where rows carry no id of his. */
export const receiptsOf = async (
  { name, from }: { name: string | null | undefined; from: string },
  signal: AbortSignal,
) =>
  (await fetchReceipts({ date_from: from, date_to: businessToday(), q: name ?? '' }, signal)).rows.filter(
    (row) => (row.customer_name || null) === (name || null),
  );

type Taken = { body: NewReceipt; name: string | null | undefined; manats: number };
const take = createsRecord({
  kind: 'customer_receipt',
  forOne: true,
  decides: true,
  of: ({ body, name }: Taken) => ({ id: body.customer_id, name, from: body.doc_date }),
  list: receiptsOf,
  // One in dollars comes to another sum once a colleague has changed the rate.
  same: (there, { body, manats }) =>
    isSameMoney(there.amount, manats) &&
    there.method === body.method &&
    (there.reference_no || null) === body.reference_no &&
    (!body.cash_location_id || there.cash_location_id === body.cash_location_id),
  name: ({ doc_no, customer_name }) => joined(doc_no, customer_name),
  send: ({ body }, signal) => post<CustomerReceipt>(PAYMENTS, { ...body, account: body.method }, { signal }),
});
/** `manats`: what the payment comes to, also when it is made in another currency. */
export const recordCustomerPayment = (
  body: NewReceipt,
  customer: { name?: string | null },
  manats: number,
): Promise<Pick<CustomerReceipt, 'id' | 'doc_no' | 'amount'>> => take({ body, name: customer.name, manats });

// ---------------------------------------------------------------- corrections

export type ReceiptEdit = {
  reason: string;
  /** Written with two decimals. */
  amount: string;
  method: PayAccount;
  cash_location_id: string | null;
  reference_no: string | null;
  note: string | null;
  /** Null: the day stays. */
  doc_date: string | null;
};
const edit = changesState({
  kind: 'customer_receipt_edit',
  decides: true,
  of: ({ id }: { id: string; body: ReceiptEdit }) => id,
  read: async (id, signal) => {
    const { replaced_by_id } = await fetchCustomerReceipt(id, signal);
    return replaced_by_id ? fetchCustomerReceipt(replaced_by_id, signal) : null;
  },
  // A colleague's correction is not this one.
  reached: (next, { body }) =>
    next !== null &&
    isSameMoney(next.cancelled_amount ?? next.amount, body.amount) &&
    next.method === body.method &&
    (next.reference_no || null) === body.reference_no &&
    (next.note || null) === body.note &&
    (!body.cash_location_id || next.cash_location_id === body.cash_location_id),
  send: ({ id, body }, signal) => post<CustomerReceipt>(`${payment(id)}/edit`, body, { signal }),
});
/** Gives the id of the receipt that stands in its place from now on. */
export const editCustomerReceipt = async (id: string, body: ReceiptEdit) =>
  ((await edit({ id, body })) as CustomerReceipt).id;

const cancel = changesState({
  kind: 'customer_receipt_cancel',
  decides: true,
  of: ({ id }: { id: string; reason: string }) => id,
  read: fetchCustomerReceipt,
  reached: (there, { reason }) =>
    there?.status === 'cancelled' && !there.replaced_by_id && there.cancel_reason === reason,
  send: ({ id, reason }, signal) => post<unknown>(`${payment(id)}/cancel`, { reason }, { signal }),
});
export const cancelCustomerReceipt = (id: string, reason: string) => cancel({ id, reason });
