import type { Amount } from '@/core/amount';
import { api, fetchAllPages, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Payable } from './payables';

export const PAYMENT_TERMS = ['cash', 'credit', '7_days', '15_days', '30_days'] as const;
export type PaymentTerms = (typeof PAYMENT_TERMS)[number];

export type Supplier = {
  id: string;
  name: string;
  phone: string | null;
  contact_person: string | null;
  voen: string | null;
  payment_terms: string;
  status: 'active' | 'inactive';
};

/** What the card of one supplier shows besides. */
export type SupplierProfile = Supplier & {
  address?: string | null;
  notes?: string | null;
  doc_no?: string | null;
  vat_code?: string | null;
  purchase_order_count?: number;
  bank_name?: string | null;
  bank_account?: string | null;
  iban?: string | null;
  financial_summary?: {
    /** Above 0 the company owes it. */
    current_balance: Amount;
    available_advance?: Amount | null;
    unpaid_purchase_orders: number;
    last_payment_date?: string | null;
    payment_terms?: string | null;
    currency?: string | null;
  } | null;
};

export type SupplierPayload = {
  name: string;
  phone: string;
  contact_person: string | null;
  voen: string | null;
  address: string | null;
  notes: string | null;
  payment_terms: string;
  status: 'active' | 'inactive';
};

/** Paid ahead; `id` is a payment to the supplier. */
export type SupplierAdvance = { id: string; created_at: string; unapplied_amount: Amount; account: string };

export type SupplierLedgerEntry = {
  type: string;
  /** The order or the return, for these types. */
  id: string;
  date: string;
  doc_no?: string | null;
  description?: string | null;
  debit: Amount;
  credit: Amount;
  balance: Amount;
};

const supplier = (id: string) => `/suppliers/${pathId(id)}`;

/** All of them; a picker leaves out the inactive ones itself. */
export const fetchSuppliers = () => fetchAllPages<Supplier>('/suppliers');
export const fetchSupplier = (id: string, signal?: AbortSignal) => api<SupplierProfile>(supplier(id), { signal });
/** The oldest first. */
export const fetchSupplierLedger = (id: string) => api<SupplierLedgerEntry[]>(`${supplier(id)}/ledger`);
export const fetchSupplierAdvances = (id: string) =>
  api<{ advances: SupplierAdvance[]; total_available: Amount }>(`${supplier(id)}/advances`);

/** The server searches by name and may find others' debts as well. */
export async function fetchSupplierOpenPayables(id: string, name: string) {
  const { items } = await api<{ items: Payable[] }>(
    `/payables${query({ status: 'outstanding', limit: 200, q: name })}`,
  );
  return items.filter((payable) => payable.supplier_id === id);
}

const create = createsRecord({
  kind: 'supplier',
  of: (_: SupplierPayload) => 'new',
  list: fetchSuppliers,
  same: (there, { name, phone }) => there.name === name && (there.phone ?? '') === phone,
  send: (body: SupplierPayload, signal) => post<Supplier>('/suppliers', body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const saveSupplier = savesRecord(create, (id, body) => put<void>(supplier(id), body));

const setActive = changesState({
  kind: 'supplier_status',
  decides: false,
  of: ({ id }: { id: string; active: boolean }) => id,
  read: fetchSupplier,
  reached: (there, { active }) => there?.status === (active ? 'active' : 'inactive'),
  send: ({ id, active }, signal) => post<void>(`${supplier(id)}/${active ? 'activate' : 'deactivate'}`, {}, { signal }),
});
export const activateSupplier = (id: string) => setActive({ id, active: true });
export const deactivateSupplier = (id: string) => setActive({ id, active: false });
