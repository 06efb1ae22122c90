import type { Amount } from '@/core/amount';
import { api, del, patch, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { UnsureError } from '@/core/sendOnce';
import { uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';
import type { PayMethod } from '@/workspaces/customers/receivables';

/** A shop of a customer with the company's goods in it. */
export type DepositRow = {
  store_id: string;
  store_name: string;
  customer_id?: string | null;
  customer_name?: string | null;
  /** Who serves the shop. */
  expeditor_id?: string | null;
  expeditor_name?: string | null;
  /** How the next count stands: "overdue", "today" or later. */
  state?: string | null;
  overdue_days?: number | null;
  on_hand_qty?: Amount | null;
  value?: Amount | null;
  in_transit_qty?: Amount | null;
  in_transit_value?: Amount | null;
  last_count_date?: string | null;
  last_count_no?: string | null;
};

/** Goods sent to a shop. */
export type ConsignmentPlacement = {
  id: string;
  doc_no?: string | null;
  /** "in_transit" until the shop has it. */
  status?: string;
  placement_date?: string | null;
  total_qty: Amount;
  total_value: Amount;
  customer_name?: string | null;
  location_id?: string;
  location_name?: string | null;
  /** The warehouse that the goods leave. */
  source_location_id?: string | null;
  source_location_name?: string | null;
  lines?: PlacementLine[];
};
export type PlacementLine = {
  id: string;
  product_id?: string;
  product_name: string | null;
  qty: Amount;
  unit_price: Amount;
};

/** The expeditor may still change and send it. */
export const EDITABLE: readonly string[] = ['draft', 'rejected'];
export type DamageAction = 'write_off' | 'bill';

/** What was sold, taken back and paid in a shop since the count before. */
export type ConsignmentSettlement = {
  id: string;
  doc_no?: string | null;
  status: string;
  settlement_date: string;
  location_id: string;
  location_name?: string | null;
  customer_name?: string | null;
  sold_total?: Amount | null;
  /** With what is charged of the damaged and lost goods; shown in place of `sold_total` where it is there. */
  billed_total?: Amount | null;
  sales_order_no?: string | null;
  reject_reason?: string | null;
  submitted_by_name?: string | null;
};
/** One product on the shelf: what was there by the books, and what has become of it. */
export type SettlementLine = {
  id: string;
  product_id: string;
  product_name: string | null;
  unit: string | null;
  unit_price: Amount;
  expected_qty: Amount;
  /** Null until the line was first saved. */
  counted_qty: Amount | null;
  sold_qty: Amount | null;
  returned_qty: Amount | null;
  return_reason: string | null;
  damaged_qty: Amount | null;
  damaged_action: DamageAction | null;
  shrinkage_qty: Amount | null;
  shrinkage_action: DamageAction | null;
  /** Sent to the shop anew. */
  extra_qty: Amount | null;
  line_total: Amount | null;
  /** What stands there after the count. */
  new_balance?: Amount | null;
};
export type SettlementAttachment = { id: string; kind: 'shelf_photo' | 'signature'; signed_by_name?: string | null };
export type SettlementDetail = ConsignmentSettlement & {
  /** False: it is booked at once when it is sent. */
  approval_required?: boolean;
  auto_refill?: boolean;
  refill_locked?: boolean;
  lines: SettlementLine[];
  attachments?: SettlementAttachment[] | null;
  extra_source_location_id: string | null;
  extra_source_location_name: string | null;
  return_location_id: string | null;
  return_location_name: string | null;
  paid_now: Amount | null;
  paid_method: PayMethod | null;
  cash_location_id: string | null;
  cash_location_name: string | null;
  due_date: string | null;
  expected_method: PayMethod | null;
  counted_at?: string | null;
  latitude?: Amount | null;
  longitude?: Amount | null;
  submitted_at?: string | null;
  decided_at: string | null;
  paid_effective: Amount | null;
  remaining: Amount | null;
  customer_debt: Amount | null;
  credit_limit: Amount | null;
  extra_total?: Amount | null;
  extra_placement_no: string | null;
  extra_placement_status: string | null;
  refill_warning: string | null;
  sales_order_id: string | null;
  return_transfer_no: string | null;
  cancel_reason: string | null;
};
export type SettlementPatch = {
  payment_type: 'credit' | 'cash';
  paid_now: string;
  paid_method: PayMethod;
  cash_location_id: string | null;
  due_date: string | null;
  expected_method: PayMethod | null;
  return_location_id?: string;
  extra_source_location_id?: string;
  counted_at?: string;
  latitude?: string;
  longitude?: string;
  lines: {
    id: string;
    counted_qty: string;
    returned_qty: string;
    damaged_qty: string;
    shrinkage_qty: string;
    extra_qty: string;
    return_reason: string | null;
  }[];
};

const PATH = '/consignment/settlements';
const settlement = (id: string) => `${PATH}/${pathId(id)}`;
/** Of one shop, of one status, or all that the user may see. */
export const fetchSettlements = ({ store, status }: { store?: string; status?: string } = {}) =>
  api<ConsignmentSettlement[]>(PATH + query({ location_id: store, status }));
export const fetchSettlement = (id: string, signal?: AbortSignal) => api<SettlementDetail>(settlement(id), { signal });
export const createSettlement = (storeId: string) => post<SettlementDetail>(PATH, { location_id: storeId });
/** Sent again it says the same, so a lost answer does no harm. */
export const updateSettlement = (id: string, changes: SettlementPatch, signal?: AbortSignal) =>
  patch<SettlementDetail>(settlement(id), changes, { signal });
export const deleteDraftSettlement = (id: string) => del(settlement(id));
export const submitSettlement = changesState({
  kind: 'consignment_settlement',
  decides: false, // it was saved just before with what is sent
  of: (id: string) => id,
  read: fetchSettlement,
  reached: (there) => there !== null && !EDITABLE.includes(there.status),
  send: (id, signal) => post<SettlementDetail>(`${settlement(id)}/submit`, {}, { signal }),
});

/** What photos and signatures belong to. */
export type AttachmentOwner = { settlement: string } | { placement: string };
const attachments = (owner: AttachmentOwner) =>
  `${'settlement' in owner ? settlement(owner.settlement) : `/consignment/placements/${pathId(owner.placement)}`}/attachments`;
export const fetchAttachments = (owner: AttachmentOwner) => api<SettlementAttachment[]>(attachments(owner));
type Proof = { path: string; kind: SettlementAttachment['kind']; signer?: string; file: FilePart };
const upload = createsRecord({
  kind: 'consignment_proof',
  of: ({ path }: Proof) => path,
  list: (path, signal) => api<SettlementAttachment[]>(path, { signal }),
  same: (there, { kind, signer }) => there.kind === kind && (there.signed_by_name ?? undefined) === signer,
  send: ({ path, kind, signer, file }) =>
    uploadPart<SettlementAttachment>(path, file, 'file', { kind, ...(signer && { signed_by_name: signer }) }),
  limit: 120_000,
});
/** Each photo and signature is stored once, also when the answer is lost; a new one never counts as the one before. */
export const uploadAttachment = (
  owner: AttachmentOwner,
  kind: SettlementAttachment['kind'],
  { uri, name, type }: FilePart,
  signer?: string,
) => {
  const send = () => upload({ path: attachments(owner), kind, file: { uri, name, type }, ...(signer && { signer }) });
  return send().catch((e) => {
    if (e instanceof UnsureError && e.reason === 'earlier') return send();
    throw e;
  });
};
export const deleteAttachment = (owner: AttachmentOwner, id: string) => del(`${attachments(owner)}/${pathId(id)}`);
export const attachmentFilePath = (owner: AttachmentOwner, id: string) => `${attachments(owner)}/${pathId(id)}/file`;

export const fetchInTransit = (storeId: string, signal?: AbortSignal) =>
  api<ConsignmentPlacement[]>(`/consignment/placements${query({ location_id: storeId, status: 'in_transit' })}`, {
    signal,
  });

/** What the shop does not take; lines taken in full are not listed. */
export type Shortfall = { lines: { line_id: string; qty: string }[]; reason: string };
const deliver = changesState({
  kind: 'consignment_delivery',
  decides: true,
  of: ({ placement, store }: { placement: string; store: string; short: Shortfall | null }) => ({
    id: placement,
    store,
  }),
  read: async ({ id, store }, signal) => {
    const all = await api<ConsignmentPlacement[]>(`/consignment/placements${query({ location_id: store })}`, {
      signal,
    });
    return all.find((one) => one.id === id)?.status;
  },
  reached: (status) => Boolean(status) && status !== 'in_transit' && status !== 'cancelled',
  send: ({ placement, short }, signal) =>
    post<void>(`/consignment/placements/${pathId(placement)}/deliver`, short ?? {}, { signal }),
});
export const deliverPlacement = async (placement: string, store: string, short: Shortfall | null) => {
  await deliver({ placement, store, short });
};

export const fetchDeposits = (status?: 'all' | 'in_transit', customerId?: string) =>
  api<{ rows: DepositRow[] }>(`/consignment/deposits${query({ status, customer_id: customerId })}`);
/** Who serves the shops, each once. */
export async function fetchDepositExpeditors(status?: 'all') {
  const names = new Map<string, string>();
  for (const { expeditor_id, expeditor_name } of (await fetchDeposits(status)).rows ?? [])
    if (expeditor_id) names.set(expeditor_id, expeditor_name || '—');
  return [...names].map(([id, name]) => ({ id, name }));
}
