import { lower } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { StockRow } from '@/workspaces/catalog/stock';

export type Typed = Readonly<Record<string, string>>;

/** The quantities typed, by product; what the search hides counts, too. */
export const movedLines = (stock: readonly StockRow[], typed: Typed) =>
  stock.map((row) => ({ row, qty: numberOf(typed[row.product_id]) })).filter(({ qty }) => qty > 0);
export type MovedLine = ReturnType<typeof movedLines>[number];

/** The first line that asks for more than stands there. */
export const tooMuch = (lines: readonly MovedLine[]) => lines.find(({ row, qty }) => qty > numberOf(row.qty_on_hand));

export function searchedStock(stock: readonly StockRow[], query: string): readonly StockRow[] {
  const text = lower(query.trim());
  return stock.filter((row) => lower(row.product_name).includes(text) || row.barcode?.includes(text));
}
