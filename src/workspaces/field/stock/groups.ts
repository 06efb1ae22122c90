import { sumQty } from '@/ui/numbers';
import type { FieldInventoryRow } from '../stock';

/** A product with all warehouses that hold it. */
export type ProductStock = { key: string; rows: FieldInventoryRow[]; available: number; onHand: number };

const placeOf = (row: FieldInventoryRow) => JSON.stringify([row.warehouse_id, row.storage_location]);

/** By product, in the order in which the products come. A place that came twice, on two pages, counts once. */
export function groupRows(rows: readonly FieldInventoryRow[]): ProductStock[] {
  const places = new Map<string, Map<string, FieldInventoryRow>>();
  for (const row of rows) {
    const known = places.get(row.product_id) ?? new Map<string, FieldInventoryRow>();
    places.set(row.product_id, known.set(placeOf(row), row));
  }
  return [...places].map(([key, byPlace]) => {
    const own = [...byPlace.values()];
    return {
      key,
      rows: own,
      available: sumQty(own.map((row) => row.available)),
      onHand: sumQty(own.map((row) => row.on_hand)),
    };
  });
}

/** After this time the figures may have changed. */
const GOOD_FOR = 10 * 60_000;
export const isStale = (asOf: string, now: number): boolean => now - Date.parse(asOf) > GOOD_FOR;
