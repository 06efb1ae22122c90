import { isBadQty, num } from '@/ui/numbers';
import { matches } from '@/ui/search';
import type { ReorderPoRequest, ReorderSuggestion } from './reorder';

export type ReorderGroup = {
  /** Null: these have no supplier and cannot be ordered. */
  supplier: string | null;
  name: string | null;
  rows: ReorderSuggestion[];
};

/** What somebody has changed of the proposals: products taken out, and quantities as typed. */
export type ReorderChoice = { out: ReadonlySet<string>; typed: Readonly<Record<string, string>> };

/** The proposals that the search finds, supplier by supplier. */
export function groupsOf(rows: readonly ReorderSuggestion[], query: string): ReorderGroup[] {
  const groups = new Map<string | null, ReorderGroup>();
  for (const row of rows) {
    if (!matches(query, row.product_name, row.product_code)) continue;
    const supplier = row.preferred_supplier_id;
    const group = groups.get(supplier) ?? { supplier, name: row.preferred_supplier_name, rows: [] };
    group.rows.push(row);
    groups.set(supplier, group);
  }
  return [...groups.values()];
}

/** An emptied field orders what was proposed; one that can't be read, nothing: a barcode scanned into it neither. */
export const orderedQty = (row: ReorderSuggestion, typed = ''): number => {
  if (typed.trim() === '') return Number(row.suggested_qty);
  return isBadQty(typed) ? Number.NaN : num(typed);
};

/** One order for each supplier of whom something is wanted. What the search hides is not ordered. */
export function ordersOf(
  groups: readonly ReorderGroup[],
  { out, typed }: ReorderChoice,
  location_id: string,
  notes: string,
): ReorderPoRequest[] {
  return groups.flatMap(({ supplier, rows }) => {
    if (supplier === null) return [];
    const lines = rows
      .filter(({ product_id }) => !out.has(product_id))
      .map((row) => ({
        product_id: row.product_id,
        qty: orderedQty(row, typed[row.product_id]),
        unit_cost: Number(row.cost_price) || null,
      }))
      .filter(({ qty }) => qty > 0);
    return lines.length > 0 ? [{ supplier_id: supplier, location_id, notes, lines }] : [];
  });
}
