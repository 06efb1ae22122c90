import { isBadQty, num, roundQty } from '@/ui/numbers';
import type { ProductStockCard } from './stock';

type Place = { id: string; name: string };
export type PlaceWithStock = Place & { qty: number };

/** Where the product can be put right: where it lies, then the other places in use. */
export const placesToAdjust = ({ stock }: ProductStockCard, active: readonly Place[]): PlaceWithStock[] => [
  ...stock.map((row) => ({ id: row.location_id, name: row.location_name, qty: Number(row.qty_on_hand) || 0 })),
  ...active
    .filter(({ id }) => !stock.some((row) => row.location_id === id))
    .map(({ id, name }) => ({ id, name, qty: 0 })),
];

/** What was found less what is on record: 0 for an empty field, NaN for a text that counts nothing, such as a barcode. */
export function differenceOf(typed: string | null, current: number): number {
  if (typed === null || typed.trim() === '') return 0;
  const found = num(typed);
  return found < 0 || isBadQty(typed) ? Number.NaN : roundQty(found - current);
}
