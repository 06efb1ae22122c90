import { numberOf, roundMoney } from '@/ui/numbers';
import { isFinished, isUnsent, type RestaurantOrder, type RestaurantOrderLine } from '../orders';

/** Dishes can still be added, sent and taken back. */
export const isEditable = (order: RestaurantOrder) => !isFinished(order) && order.status !== 'paid';

/** What is left to pay; less than 0 after a payment of too much. */
export const dueOf = ({ total, paid_total }: Pick<RestaurantOrder, 'total' | 'paid_total'>) =>
  roundMoney(numberOf(total) - numberOf(paid_total));

export type LastStep = 'finished' | 'staff-meal' | 'pay' | 'pay or close' | 'close';
/** What ends the order as it stands. One that costs nothing can't be paid, so it can be closed as well. */
export function lastStepOf(order: RestaurantOrder): LastStep {
  if (isFinished(order)) return 'finished';
  if (order.order_mode === 'staff_meal') return 'staff-meal';
  if (order.payment_status === 'paid') return 'close';
  return dueOf(order) > 0 ? 'pay' : 'pay or close';
}

/** Cancelled, or given free. */
export const isGone = ({ status, comped }: RestaurantOrderLine) =>
  comped || status === 'voided' || status === 'cancelled';
/** What may be done with a line: "remove" before the kitchen has it, "void" and "comp" after. */
export function lineActions(order: RestaurantOrder, line: RestaurantOrderLine, discounts: boolean) {
  if (!isEditable(order)) return [];
  if (isUnsent(line)) return ['remove'] as const;
  return discounts && !isGone(line) ? (['comp', 'void'] as const) : [];
}

const asSeen = ({ id, status, comped, qty, line_total }: RestaurantOrderLine) => [
  id,
  status === 'voided',
  comped,
  Number(qty),
  Number(line_total),
];
/** What somebody agrees to with an action; for one line it names the line: "void LINE". */
export function termsOf(order: RestaurantOrder, action: string): unknown {
  const [name, id] = action.split(' ');
  switch (name) {
    case 'send':
      return order.lines.filter(isUnsent).map(asSeen);
    case 'comp':
    case 'void':
      return order.lines.filter((line) => line.id === id).map(asSeen);
    case 'accept':
    case 'staff-meal':
      return order.lines.map(asSeen);
    case 'close':
      return [order.total, order.paid_total].map(Number);
    default:
      return undefined;
  }
}
