import { numberOf, roundMoney, roundQty, sumMoney } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { ReturnablePO } from '../returns';

type Line = ReturnablePO['lines'][number];
export type Picked = { order: ReturnablePO; line: Line; qty: number };

export const returnTone = (status: string): Tone =>
  status === 'confirmed' ? 'green' : status === 'cancelled' ? 'red' : 'grey';

/** What one unit has cost, after the discounts of its line and of its order. An estimate: the server reckons it anew. */
export function netUnitCost(line: Line, order: Pick<ReturnablePO, 'subtotal' | 'header_discount_amount'>): number {
  const cost = numberOf(line.unit_cost);
  const ofLine = numberOf(line.discount_amount) / (numberOf(line.qty) || 1);
  const subtotal = numberOf(order.subtotal);
  const ofOrder = subtotal > 0 ? (numberOf(order.header_discount_amount) * cost) / subtotal : 0;
  return Math.max(0, cost - ofLine - ofOrder);
}

/** The lines with a quantity, in the order in which they are shown. */
export const pickedOf = (orders: readonly ReturnablePO[], typed: Record<string, string>): Picked[] =>
  orders.flatMap((order) =>
    order.lines.flatMap((line) => {
      // Rounded, what is left with more decimals could be more than is left.
      const qty = Math.min(roundQty(numberOf(typed[line.line_id])), numberOf(line.returnable_qty));
      return qty > 0 ? [{ order, line, qty }] : [];
    }),
  );
export const worthOf = (picked: readonly Picked[]) =>
  sumMoney(picked.map(({ order, line, qty }) => roundMoney(qty * netUnitCost(line, order))));
