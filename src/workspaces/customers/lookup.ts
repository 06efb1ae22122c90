import { api } from '@/core/api';
import { query } from '@/core/paths';

export type CustomerLookupRow = {
  customer_id: string;
  customer_no?: string | null;
  name: string;
  phone?: string | null;
  /** The customer's consignment stores. */
  shop_names: string[];
  stores: { store_id: string }[];
};
export type StoreLookupRow = {
  store_id: string;
  store_name: string;
  customer_id: string;
  customer_no: string | null;
  customer_name: string | null;
};
/** What a screen is filtered by; the server keeps to it. */
export type LookupScope = { districts?: readonly string[]; expeditorId?: string | null };

/** Some customers have left a phone number only. */
const named = (rows: CustomerLookupRow[]) => rows.map((row) => ({ ...row, name: row.name || row.phone || '—' }));

const narrowed = (scope: LookupScope = {}) => ({ district: scope.districts ?? [], expeditor_id: scope.expeditorId });

export const lookupCustomers = (
  q: string,
  field: 'any' | 'number' = 'any',
  scope?: LookupScope,
  signal?: AbortSignal,
) =>
  api<CustomerLookupRow[]>(`/customers/lookup${query({ q: q.trim(), field, limit: 50, ...narrowed(scope) })}`, {
    signal,
  }).then(named);
/** An empty answer: the customer lies outside the scope. */
export const lookupCustomer = (customerId: string, scope?: LookupScope) =>
  api<CustomerLookupRow[]>(`/customers/lookup${query({ customer_id: customerId, limit: 1, ...narrowed(scope) })}`).then(
    named,
  );
export const lookupStores = (q: string, customerId?: string | null, scope?: LookupScope) =>
  api<StoreLookupRow[]>(
    `/consignment/stores/lookup${query({ q: q.trim(), customer_id: customerId, limit: 50, ...narrowed(scope) })}`,
  );
