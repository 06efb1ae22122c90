import type { Amount } from '@/core/amount';
import { ApiError, type ApiOptions, api, keptAnswer, patch } from '@/core/api';
import { pathId, query } from '@/core/paths';

/** What the server knows about a customer, for the person who stands in front of him. */
export type CustomerCardSummary = {
  customer: {
    id: string;
    name?: string | null;
    phone?: string | null;
    address?: string | null;
    latitude?: Amount | null;
    longitude?: Amount | null;
  };
  totals: {
    debt: Amount;
    /** With the goods on deposit; `current_balance` is without them. */
    total_balance?: Amount | null;
    current_balance?: Amount | null;
    deposit_value: Amount;
    deposit_qty: Amount;
    /** An amount: what the agents have taken and the office has not approved. */
    payments_pending_approval: Amount;
    /** A number of payments that the customer has not confirmed. */
    payments_pending_confirm: Amount;
  };
  debt: { id: string; doc_no?: string | null; created_at: string; outstanding: Amount }[];
  deposit: {
    store_id: string;
    store_name: string;
    product_id: string;
    product_name?: string | null;
    on_hand: Amount;
    unit?: string | null;
    value: Amount;
  }[];
  sales: { id: string; doc_no?: string | null; date: string; status: string; total: Amount }[];
  /** The newest first. */
  collections: {
    id: string;
    doc_no?: string | null;
    method: string;
    created_at: string;
    amount: Amount;
    signed?: boolean;
    ref_doc_no?: string | null;
    confirm_status?: 'pending' | 'confirmed' | null;
    customer_confirmed_at?: string | null;
  }[];
};

/** One product of one placement, or of one transfer, in a shop of the customer. */
export type DepositLine = {
  store_id: string;
  placement_id?: string | null;
  placement_doc_no?: string | null;
  placement_date?: string | null;
  transfer_id?: string | null;
  source?: 'transfer' | string | null;
  product_id: string;
  product_name?: string | null;
  code?: string | null;
  unit?: string | null;
  unit_price: Amount;
  placed: Amount;
  sold: Amount;
  returned: Amount;
  written_off: Amount;
  remaining: Amount;
  value: Amount;
};

/** One event with a customer; `type` says what it was. */
export type CustomerHistoryItem = {
  type: string;
  id?: string | null;
  /** What kind of document an archived one is. */
  archive_type?: string | null;
  doc_no?: string | null;
  at: string;
  title?: string | null;
  qty?: Amount | null;
  note?: string | null;
  amount?: Amount | null;
  status?: string | null;
};

/**
 * Asks by the path for everybody who serves the customer, and where that has nothing by the agent's own. Without a
 * network a read goes on to the second path as well: the copy kept on the phone may be under it.
 */
export async function cardApi<T>(cardPath: string, fieldPath: string, options: ApiOptions = {}): Promise<T> {
  try {
    return await api<T>(cardPath, options);
  } catch (e) {
    const next = e instanceof ApiError ? e.status === 404 : !options.method;
    if (!next) throw e;
    return api<T>(fieldPath, options);
  }
}

const summaryPaths = (id: string) => [`/customer-card/${pathId(id)}`, `/field/customers/${pathId(id)}`] as const;

export async function fetchFieldSummary(id: string) {
  return cardApi<CustomerCardSummary>(...summaryPaths(id));
}

/** The summary as the phone has it. */
export async function keptSummary(id: string) {
  const [common, own] = summaryPaths(id);
  return (await keptAnswer<CustomerCardSummary>(common)) ?? keptAnswer<CustomerCardSummary>(own);
}

export const fetchCustomerHistory = (id: string, offset = 0, limit = 30) =>
  api<{ items: CustomerHistoryItem[]; has_more: boolean }>(
    `/customers/${pathId(id)}/history${query({ limit, offset, include_archive: true })}`,
  );

export const fetchDepositLines = (id: string) =>
  api<{ lines: DepositLine[] }>(`/consignment/customers/${pathId(id)}/deposit-lines`);

export function saveCustomerLocation(
  id: string,
  latitude: number,
  longitude: number,
  address?: string | null,
  source: 'device_capture' | 'manual' = 'device_capture',
) {
  const place = { latitude: latitude.toFixed(6), longitude: longitude.toFixed(6), address: address || null, source };
  return patch<void>(`/customers/${pathId(id)}/location`, place);
}
