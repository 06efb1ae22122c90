import type { Amount } from '@/core/amount';
import { api, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';

export type TransferStatus = 'draft' | 'confirmed' | 'cancelled';

/** One product on its way from one place to another. */
export type StockTransfer = {
  id: string;
  doc_no?: string | null;
  status: TransferStatus;
  transfer_date: string;
  from_location_id: string;
  from_location_name: string | null;
  to_location_id: string;
  to_location_name: string | null;
  product_id: string;
  product_name: string | null;
  qty: Amount;
  unit: string | null;
  note: string | null;
  created_by_name: string | null;
  confirmed_at: string | null;
};

export type StockTransferInput = {
  transfer_date: string;
  from_location_id: string;
  to_location_id: string;
  product_id: string;
  qty: number;
  note: string | null;
};

/** What the confirmation has changed at one place. */
export type StockLevelChange = {
  location_id: string;
  location_name: string | null;
  before: Amount;
  change: Amount;
  after: Amount;
};
export type TransferConfirmResult = { transfer: StockTransfer; levels: StockLevelChange[] };

export type TransferFilter = { location_id?: string | null; date_from?: string; date_to?: string };

const PATH = '/stock-transfers';
const one = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchStockTransfers = async (
  status?: TransferStatus | null,
  filters: TransferFilter = {},
  signal?: AbortSignal,
) =>
  (
    await api<PageResult<StockTransfer>>(`${PATH}${query({ limit: 200, status_filter: status, ...filters })}`, {
      signal,
    })
  ).items;
export const fetchStockTransfer = (id: string, signal?: AbortSignal) => api<StockTransfer>(one(id), { signal });

/** Whether a transfer moves just what was asked for. */
export const moves = (row: StockTransfer, body: StockTransferInput): boolean =>
  row.product_id === body.product_id &&
  row.from_location_id === body.from_location_id &&
  row.to_location_id === body.to_location_id &&
  Number(row.qty) === body.qty;

const create = createsRecord({
  kind: 'stock_transfer',
  of: (body: StockTransferInput) => body.product_id,
  // A colleague may confirm the draft before the next press: it is there all the same.
  list: async (product, signal) => {
    const lists = (['draft', 'confirmed'] as const).map((status) => fetchStockTransfers(status, {}, signal));
    return (await Promise.all(lists)).flat().filter((row) => row.product_id === product);
  },
  same: (row, body) => moves(row, body),
  send: (body, signal) => post<StockTransfer>(PATH, body, { signal }),
});

/** Sent again it says the same, so a lost answer does no harm. */
export const updateStockTransfer = (id: string, body: StockTransferInput) => put<void>(one(id), body);

const save = savesRecord(
  create,
  async (id, body) => {
    await updateStockTransfer(id, body);
    return { id };
  },
  (found) => (found as StockTransfer).status === 'draft',
);
/** A draft: it moves nothing until it is confirmed. One that is corrected after a lost answer stays one. */
export const createStockTransfer = (body: StockTransferInput) => save(null, body);

const confirm = changesState({
  kind: 'stock_transfer_confirmation',
  decides: true,
  of: (id: string) => id,
  read: fetchStockTransfer,
  reached: (transfer) => transfer?.status === 'confirmed',
  send: (id, signal) => post<TransferConfirmResult>(`${one(id)}/confirm`, undefined, { signal }),
});
/** After a lost answer there are no levels: what the stock was before is no longer known. */
export async function confirmStockTransfer(id: string): Promise<TransferConfirmResult> {
  const answer = (await confirm(id)) as TransferConfirmResult | StockTransfer;
  return 'transfer' in answer ? answer : { transfer: answer, levels: [] };
}

export const cancelStockTransfer = changesState({
  kind: 'stock_transfer_cancel',
  decides: false,
  of: (id: string) => id,
  read: fetchStockTransfer,
  reached: (transfer) => transfer?.status === 'cancelled',
  send: (id, signal) => post<StockTransfer>(`${one(id)}/cancel`, undefined, { signal }),
}) as (id: string) => Promise<StockTransfer>;
