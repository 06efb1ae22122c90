import type { Amount } from '@/core/amount';
import { api, patch, post } from '@/core/api';
import { changesState, createsRecord, sameGoods } from '@/core/booked';
import { keepsFiles } from '@/core/documentFiles';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { fetchPurchaseOrder, fetchPurchaseOrders } from '@/workspaces/purchasing/orders';
import type { IssueMethod } from './boms';

/** An order to make goods, as the list has it. */
export type ProductionOrderRow = {
  id: string;
  po_no: string;
  product_id: string;
  product_name: string | null;
  status: string;
  /** From 1, the most urgent, to 5. */
  priority: number;
  planned_qty: Amount;
  accepted_qty: Amount;
  uom: string;
  due_date: string | null;
  is_late: boolean;
};
/** Without a product it is a flat cost. */
export type PoMaterial = {
  id: string;
  component_product_id: string | null;
  component_name: string | null;
  component_type: string;
  uom: string;
  required_qty: Amount;
  issued_qty: Amount;
  reserved_qty: Amount;
  consumed_qty: Amount;
  free_available: Amount | null;
  shortage: Amount | null;
  variance: Amount | null;
  line_cost: Amount;
  issue_method: IssueMethod | null;
  operation_seq: number | null;
};
export type PoReceipt = {
  id: string;
  receipt_no: string;
  accepted_qty: Amount;
  rejected_qty: Amount;
  scrap_qty: Amount;
  unit_cost: Amount | null;
  lot_no: string | null;
  expiry_date: string | null;
  qc_status: string | null;
  qc_hold_qty: Amount;
};
export type PoAttachment = {
  id: string;
  file_name: string;
  content_type?: string | null;
  kind: string;
  size_bytes: number;
  created_at: string;
};
type CostKind = 'material' | 'labor' | 'machine' | 'overhead';
type Costs = Partial<
  Record<`${CostKind | 'subcontract' | 'rejected' | 'total' | 'unit'}_cost`, Amount | null> &
    Record<`planned_${CostKind | 'total' | 'unit'}_cost`, Amount | null>
>;
export type ProductionOrder = ProductionOrderRow &
  Costs & {
    bom_id: string | null;
    /** Null: the product's own. */
    routing_id: string | null;
    rejected_qty: Amount;
    scrap_qty: Amount;
    requires_qc: boolean;
    qc_status: string | null;
    /** Waits for the quality decision. */
    qc_hold_qty: Amount;
    has_shortage: boolean;
    planned_start: string | null;
    planned_end: string | null;
    sales_order_no: string | null;
    customer_name: string | null;
    planned_hours?: Amount | null;
    routing_hours?: Amount | null;
    work_order_count?: number;
    source_location_id: string | null;
    fg_location_id: string | null;
    materials: PoMaterial[];
    receipts: PoReceipt[];
    attachments?: PoAttachment[];
  };

const PATH = '/manufacturing/production-orders';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

/** All there ever were, unless a status is given. */
export const fetchProductionOrders = (status?: string, signal?: AbortSignal) =>
  api<ProductionOrderRow[]>(PATH + query({ status }), { signal });
export const fetchProductionOrder = (id: string, signal?: AbortSignal) => api<ProductionOrder>(at(id), { signal });

export type ProductionOrderInput = {
  product_id: string;
  planned_qty: string;
  bom_id: string | null;
  priority: number;
  due_date: string | null;
  planned_start: string | null;
};
export const createProductionOrder = createsRecord({
  kind: 'production_order',
  forOne: true,
  of: ({ product_id }: ProductionOrderInput) => product_id,
  list: (_, signal) => fetchProductionOrders(undefined, signal),
  same: (there, { planned_start: _, ...sent }) => sameFields(there, sent),
  name: ({ po_no, product_name }) => `${po_no} · ${product_name ?? ''}`,
  send: (body, signal) => post<ProductionOrder>(PATH, body, { signal }),
});

type Planned = Pick<
  ProductionOrder,
  'priority' | 'planned_start' | 'due_date' | 'source_location_id' | 'fg_location_id'
>;
// These say the same when they are sent again, so a lost answer does no harm.
export const patchOrder = (id: string, changes: Partial<Planned>) => patch<unknown>(at(id), changes);
export const planOrder = (id: string, start: string | null) =>
  post<Pick<ProductionOrder, 'planned_start' | 'planned_end'>>(at(id, '/plan'), { start });
export const setOrderRouting = (id: string, routing_id: string | null) =>
  post<unknown>(at(id, '/routing'), { routing_id });
type Issue = { material_id: string; issue_method: IssueMethod; operation_seq: number | null };
export const setIssueMethod = (id: string, body: Issue) => post<unknown>(at(id, '/issue-method'), body);

// ---------------------------------------------------------------- the order moves on

const REACHES = {
  submit: ['pending_approval', 'approved'],
  release: ['released'],
  reserve: ['material_reserved'],
  unreserve: ['released', 'approved'],
  close: ['closed'],
  cancel: ['cancelled'],
};
export type PoStep = keyof typeof REACHES;
const takeStep = changesState({
  kind: 'production_order_step',
  decides: true,
  of: ({ id }: { id: string; action: PoStep }) => id,
  read: fetchProductionOrder,
  reached: (there, { action }) => there !== null && REACHES[action].includes(there.status),
  send: ({ id, action }, signal) => post<ProductionOrder>(at(id, `/${action}`), {}, { signal }),
});
export const poAction = async (id: string, action: PoStep) => (await takeStep({ id, action })) as ProductionOrder;

const decide = changesState({
  kind: 'production_order_approval',
  decides: true,
  of: ({ id }: { id: string; approve: boolean; override_reason: string | null }) => id,
  read: fetchProductionOrder,
  reached: (there, { approve }) =>
    there !== null && (approve ? ['approved', 'released'] : ['draft', 'cancelled']).includes(there.status),
  send: ({ id, approve, override_reason }, signal) =>
    post<ProductionOrder>(at(id, `/approve${query({ approve })}`), { override_reason }, { signal }),
});
export const approveOrder = async (id: string, approve: boolean, override_reason: string | null = null) =>
  (await decide({ id, approve, override_reason })) as ProductionOrder;

// ---------------------------------------------------------------- materials

/** What was issued before, of the lines of which more will leave the warehouse. */
const issued = (materials: readonly PoMaterial[], partial: boolean) => {
  const isThere = (line: PoMaterial) =>
    Number(line.reserved_qty) > 0 || line.free_available === null || Number(line.free_available) > 0;
  const open = materials.filter(
    (line) =>
      line.component_product_id !== null &&
      line.issue_method !== 'backflush' &&
      Number(line.issued_qty) < Number(line.required_qty) &&
      (!partial || isThere(line)),
  );
  return Object.fromEntries(open.map((line) => [line.id, Number(line.issued_qty)]));
};
const issue = changesState({
  kind: 'material_issue',
  decides: true,
  of: ({ id }: { id: string; partial: boolean; before: Record<string, number> }) => id,
  read: fetchProductionOrder,
  // One that has grown alone was recorded as used at an operation.
  reached: (there, { before }) => {
    const lines = there?.materials.filter(({ id }) => id in before) ?? [];
    return lines.length > 0 && lines.every((line) => Number(line.issued_qty) > before[line.id] + 0.0005);
  },
  send: ({ id, partial }, signal) =>
    post<ProductionOrder>(at(id, '/issue'), { lines: [], ...(partial && { partial }) }, { signal }),
});
/** Takes what is still needed out of the warehouse; `partial`: as much as there is. */
export const issueMaterials = async ({ id, materials }: ProductionOrder, partial = false) =>
  (await issue({ id, partial, before: issued(materials, partial) })) as ProductionOrder;

export type Consumed = { material_id: string; qty: string };
const consume = changesState({
  kind: 'material_consumption',
  decides: true,
  of: ({ id }: { id: string; lines: readonly Consumed[] }) => id,
  read: fetchProductionOrder,
  reached: (there, { lines }) =>
    lines.every(({ material_id, qty }) =>
      there?.materials.some((line) => line.id === material_id && Number(line.consumed_qty) === Number(qty)),
    ),
  send: ({ id, lines }, signal) => post<ProductionOrder>(at(id, '/consume'), { lines }, { signal }),
});
/** `qty` is all that was used of a material so far. */
export const consumeMaterials = (id: string, lines: readonly Consumed[]) => consume({ id, lines });

/** Null leaves the product, or the quantity, as it is. */
type Substitute = { material_id: string; new_product_id: string | null; required_qty: string | null };
const substitute = changesState({
  kind: 'material_substitution',
  decides: true,
  of: ({ id }: { id: string; body: Substitute }) => id,
  read: fetchProductionOrder,
  reached: (there, { body }) =>
    !!there?.materials.some(
      (line) =>
        line.id === body.material_id &&
        (body.new_product_id === null || line.component_product_id === body.new_product_id) &&
        (body.required_qty === null || Number(line.required_qty) === Number(body.required_qty)),
    ),
  send: ({ id, body }, signal) => post<ProductionOrder>(at(id, '/substitute'), body, { signal }),
});
export const substituteMaterial = async (id: string, body: Substitute) =>
  (await substitute({ id, body })) as ProductionOrder;

type Shortage = { id: string; supplier_id: string; lines: readonly { product_id: string; qty: Amount }[] };
/** Orders what the production order lacks: `lines` as the user has seen them. */
export const purchaseShortage = createsRecord({
  kind: 'shortage_purchase',
  of: ({ supplier_id }: Shortage) => supplier_id,
  list: (_, signal) => fetchPurchaseOrders(signal),
  same: async ({ id }, { supplier_id, lines }, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    return there.supplier_id === supplier_id && sameGoods(there.lines, lines);
  },
  send: ({ id, supplier_id }, signal) =>
    post<{ id: string; doc_no: string; total: Amount }>(at(id, '/purchase-shortage'), { supplier_id }, { signal }),
});

// ---------------------------------------------------------------- finished goods

export type ReceiptInput = {
  accepted_qty: string;
  rejected_qty: string;
  scrap_qty: string;
  lot_no: string | null;
  expiry_date: string | null;
  /** Only with scrap or rejects. */
  scrap_reason: string | null;
  finalize: boolean;
};
const receive = createsRecord({
  kind: 'production_receipt',
  decides: true, // several take goods in, and a receipt does not tell whose it is
  of: ({ id }: { id: string; body: ReceiptInput }) => id,
  list: async (id, signal) => (await fetchProductionOrder(id, signal)).receipts,
  same: (there, { body }) => sameFields(there, body),
  name: ({ receipt_no }) => receipt_no,
  send: ({ id, body }, signal) => post<ProductionOrder>(at(id, '/receive'), body, { signal }),
});
export const receiveGoods = (id: string, body: ReceiptInput) => receive({ id, body });

type Held = { id: string; rejected_qty: string; before: number };
const release = changesState({
  kind: 'production_qc',
  decides: true,
  of: ({ id }: Held) => id,
  read: fetchProductionOrder,
  // A colleague who has rejected more, or less, has decided otherwise.
  reached: (there, { rejected_qty, before }) =>
    !!there &&
    !(Number(there.qc_hold_qty) > 0) &&
    Math.abs(Number(there.rejected_qty) - before - Number(rejected_qty)) < 0.0005,
  send: ({ id, rejected_qty }, signal) => post<ProductionOrder>(at(id, '/qc'), { rejected_qty }, { signal }),
});
/** Decides about what is held for quality: what is not rejected goes into stock. */
export const decideHeldGoods = (order: ProductionOrder, rejected_qty: string) =>
  release({ id: order.id, rejected_qty, before: Number(order.rejected_qty) });

// ---------------------------------------------------------------- what it tells besides

export const { upload: uploadOrderFile, remove: deleteOrderFile } = keepsFiles({
  kind: 'production_order_file',
  pathOf: (id) => at(id, '/attachments'),
  list: async (id, signal) =>
    ((await fetchProductionOrder(id, signal)).attachments ?? []).map(({ id, file_name }) => ({
      id,
      filename: file_name,
    })),
});
export const attachmentPath = (id: string, file: string) => at(id, `/attachments/${pathId(file)}?inline=0`);

export type PoAuditEntry = {
  action: string;
  actor?: string | null;
  actor_role?: string | null;
  at?: string | null;
  meta?: Record<string, unknown> | null;
};
export const fetchOrderAudit = (id: string) => api<PoAuditEntry[]>(at(id, '/audit'));

export type PoVarianceReport = {
  planned_unit_cost: Amount | null;
  actual_unit_cost: Amount | null;
  diff_total: Amount;
  diff_pct: Amount | null;
  yield_pct: Amount | null;
  yield_norm_pct: Amount;
  /** The plan is scaled to it. */
  basis_qty: Amount;
  rows: { type: string; plan: Amount; actual: Amount; diff: Amount }[];
  plan_total: Amount;
  actual_total: Amount;
  variance_types: { price: Amount; usage: Amount; efficiency: Amount };
  entries: { side: 'dt' | 'kt'; account: string; label: string; amount: Amount }[];
  posting_enabled: boolean;
  standard_costing: boolean;
  reasons: {
    material?: { product: string; parts: { k: 'price' | 'usage'; pct: Amount }[] } | null;
    labor?: { operation: string; actual_min: Amount; planned_min: Amount; downtime_min: Amount } | null;
    downtime_min?: Amount;
    overhead_pct?: Amount;
  };
};
export const fetchVariance = (id: string) => api<PoVarianceReport>(at(id, '/variance'));
