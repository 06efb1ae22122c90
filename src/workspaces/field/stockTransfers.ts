import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, createsRecord, sameGoods } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Decision } from './kassa';

// Goods that go from the stock of one agent to another.

export type FieldStockTransfer = {
  id: string;
  doc_no?: string | null;
  /** "in": the signed-in agent receives it. */
  direction: 'in' | 'out';
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  from_user_name?: string | null;
  to_user_name?: string | null;
  line_count: number;
  total_qty: Amount;
  created_at: string;
  note?: string | null;
  decision_note?: string | null;
  decided_by_name?: string | null;
  can_accept?: boolean;
  can_reject?: boolean;
  can_cancel?: boolean;
  lines?: { product_id: string; name: string; qty: Amount; unit?: string | null }[];
};

/** A place from which the agent may send goods, as a rule the car. */
export type StockSource = {
  id: string;
  name: string;
  items: { product_id: string; name: string; code?: string | null; qty: Amount; unit?: string | null }[];
};
export type Receiver = { id: string; name: string; phone?: string | null };

const TRANSFERS = '/field/stock-transfers';

export const fetchExpeditors = () => api<Receiver[]>('/field/expeditors');
export const fetchStockSources = () => api<StockSource[]>(`${TRANSFERS}/source`);

type Filter = { direction?: 'in' | 'out'; status?: FieldStockTransfer['status']; limit?: number };
export const fetchStockTransfers = ({ direction, status, limit = 50 }: Filter = {}, signal?: AbortSignal) =>
  api<FieldStockTransfer[]>(`${TRANSFERS}${query({ direction, status, limit })}`, { signal });
export const fetchStockTransfer = (id: string, signal?: AbortSignal) =>
  api<FieldStockTransfer>(`${TRANSFERS}/${pathId(id)}`, { signal });

export type StockTransferInput = {
  to_user_id: string;
  from_location_id: string;
  lines: { product_id: string; qty: string }[];
  note: string | null;
};

/** `to_name` only serves to find the transfer again. */
export const createStockTransfer = createsRecord({
  kind: 'field_stock_transfer',
  of: (_: { body: StockTransferInput; to_name: string }) => 'stock',
  list: (_, signal) => fetchStockTransfers({ direction: 'out' }, signal),
  same: async (row, { body, to_name }, signal) =>
    row.to_user_name === to_name && sameGoods((await fetchStockTransfer(row.id, signal)).lines, body.lines),
  send: ({ body }, signal) => post<{ id: string }>(TRANSFERS, body, { signal }),
});

const newest = () => fetchStockTransfers({ limit: 60 });
/** For the list: a transfer whose answer was lost shows there now, so the next one is another one. */
export async function fetchSettledTransfers() {
  const rows = await newest(); // first, or old rows would invite to send it again
  return (await createStockTransfer.settle('stock')) ? newest().catch(() => rows) : rows;
}

const STATES = { accept: 'accepted', reject: 'rejected', cancel: 'cancelled' } as const;
export const decideStock = changesState({
  kind: 'field_stock_decision',
  decides: true,
  of: (input: { id: string; action: Decision; reason?: string }) => input.id,
  read: fetchStockTransfer,
  reached: (transfer, { action, reason = null }) =>
    transfer?.status === STATES[action] && (transfer.decision_note ?? null) === reason,
  send: ({ id, action, reason }, signal) =>
    post<FieldStockTransfer>(`${TRANSFERS}/${pathId(id)}/${action}`, reason ? { reason } : {}, { signal }),
});
