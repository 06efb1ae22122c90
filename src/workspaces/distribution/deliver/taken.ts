import { numberOf, sumMoney, sumQty } from '@/ui/numbers';
import type { ConsignmentPlacement } from '../settlements';

/** How much of a line the store takes, where it is not all. */
export type Taken = Record<string, number>;

/** What a delivery comes to when the store takes that much of it, or else all. */
export function takenOf({ lines = [], total_qty, total_value }: ConsignmentPlacement, taken?: Taken | null) {
  if (!taken) {
    const units = lines.length > 0 ? sumQty(lines.map((line) => numberOf(line.qty))) : numberOf(total_qty);
    return { units, value: numberOf(total_value), left: [] };
  }
  const rows = lines.map((line) => ({ line, qty: taken[line.id] ?? numberOf(line.qty) }));
  return {
    units: sumQty(rows.map((one) => one.qty)),
    value: sumMoney(rows.map((one) => one.qty * numberOf(one.line.unit_price))),
    left: rows.filter((one) => one.qty < numberOf(one.line.qty)),
  };
}
