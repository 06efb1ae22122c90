import type { FieldWarehouse } from '@/core/company/places';
import { dec, isBadQty, numberOf, roundQty } from '@/ui/numbers';
import type { CustomerCardSummary, DepositLine } from '@/workspaces/customers/summary';
import type { DepositReturnInput, DepositReturnRequest } from '../returnRequests';

export type ReturnForm = {
  store: string | null;
  /** Null: whichever the goods came with. */
  placement: string | null;
  warehouse: string | null;
  reason: string;
  /** What was typed, by product. */
  qty: Record<string, string>;
};
export const EMPTY: ReturnForm = { store: null, placement: null, warehouse: null, reason: '', qty: {} };

export type DepositGoods = CustomerCardSummary['deposit'][number];
export type ReturnSource = {
  goods: DepositGoods[];
  warehouses: FieldWarehouse[];
  lines: DepositLine[];
  requests: DepositReturnRequest[];
};

/** What the form starts with: an earlier request that is sent again, or the only choices there are. */
export function startOf(source: ReturnSource, from: string | undefined): ReturnForm {
  const { goods, warehouses, requests } = source;
  const again = from ? requests.find((one) => one.id === from) : undefined;
  if (again) {
    const qty = Object.fromEntries(again.lines.map((line) => [line.product_id, dec(line.qty)]));
    const { store_id: store, placement_id, warehouse_id, reason } = again;
    const placement = placementsOf(source, store).find((one) => one.placement_id === placement_id)?.placement_id;
    const warehouse = warehouses.find(({ id }) => id === warehouse_id)?.id; // it may be closed by now
    return { store, placement: placement ?? null, warehouse: warehouse ?? null, reason: reason ?? '', qty };
  }
  const usual = warehouses.find((one) => one.is_default) ?? (warehouses.length === 1 ? warehouses[0] : undefined);
  return { ...EMPTY, store: goods[0]?.store_id ?? null, warehouse: usual?.id ?? null };
}

/** The goods of a shop, with what of them is already asked for. */
export const goodsOf = ({ goods, requests }: ReturnSource, store: string | null) =>
  goods
    .filter((row) => row.store_id === store)
    .map((row) => {
      const asked = requests
        .filter((one) => one.status === 'pending' && one.store_id === store)
        .flatMap((one) => one.lines)
        .filter((line) => line.product_id === row.product_id);
      const pending = roundQty(asked.reduce((sum, line) => sum + numberOf(line.qty), 0));
      const free = roundQty(numberOf(row.on_hand) - pending);
      return { ...row, pending, free: Math.max(0, free) };
    });
export type ReturnableGoods = ReturnType<typeof goodsOf>[number];

/** The deliveries that the goods of a shop came with, each once. */
export const placementsOf = ({ lines }: ReturnSource, store: string | null) => [
  ...new Map(
    lines
      .filter((line) => line.store_id === store && line.placement_id)
      .reverse()
      .map((line) => [line.placement_id as string, line]),
  ).values(),
];

export type ReturnFault =
  { over: ReturnableGoods } | { unreadable: ReturnableGoods } | 'nothing' | 'no_warehouse' | 'no_reason';

export function checkReturn(goods: ReturnableGoods[], form: ReturnForm): ReturnFault | DepositReturnInput['lines'] {
  const typed = (row: ReturnableGoods) => form.qty[row.product_id] ?? '';
  const unreadable = goods.find((row) => isBadQty(typed(row)));
  if (unreadable) return { unreadable };
  const lines = goods.map((row) => ({ row, qty: roundQty(numberOf(typed(row))) })).filter(({ qty }) => qty > 0);
  const over = lines.find(({ row, qty }) => qty > row.free);
  if (over) return { over: over.row };
  if (lines.length === 0) return 'nothing';
  if (!form.warehouse) return 'no_warehouse';
  if (!form.reason.trim()) return 'no_reason';
  return lines.map(({ row, qty }) => ({ product_id: row.product_id, qty: String(qty) }));
}
