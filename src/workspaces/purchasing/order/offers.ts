import { numberOf } from '@/ui/numbers';
import type { PurchaseOrder } from '../orders';

export type Rights = { write: boolean; approve: boolean; pay: boolean; invoice: boolean };

const isGoods = (line: PurchaseOrder['lines'][number]) => !line.is_service;
const RECEIVED = ['received', 'partially_paid', 'paid', 'completed'];

/** What can be done with an order, by its state and by who looks. `later`: its debt comes with the supplier's invoice. */
export function offersOf(order: PurchaseOrder, rights: Rights, later: boolean) {
  const { status: s, lines } = order;
  const goods = lines.filter(isGoods);
  const open = goods.some((line) => numberOf(line.remaining_qty) > 0);
  const received = RECEIVED.includes(s);
  const toInvoice = goods.some((line) => numberOf(line.received_qty) > numberOf(line.invoiced_qty));
  return {
    confirm: rights.write && s === 'draft',
    receive: rights.approve && goods.length > 0 && (s === 'confirmed' || (s === 'received' && open)),
    pay: rights.pay && !later && (s === 'received' || s === 'partially_paid') && numberOf(order.balance_amount) > 0,
    complete: rights.approve && ['received', 'partially_paid', 'paid'].includes(s),
    costs: rights.approve && received,
    invoice:
      rights.invoice &&
      (lines.some((line) => line.is_service) || (later && toInvoice)) &&
      ['confirmed', 'received', 'partially_paid', 'paid'].includes(s),
    giveBack: rights.write && received && lines.some((line) => numberOf(line.received_qty) > 0),
    change: rights.write && (s === 'draft' || s === 'confirmed'),
  };
}

/** Why no supplier invoice can be written, for those who otherwise could. */
export function noInvoiceReason({ status: s, lines }: PurchaseOrder, later: boolean) {
  const came = lines.some((line) => isGoods(line) && numberOf(line.received_qty) > 0);
  if (s === 'draft' || s === 'cancelled') return null;
  if (s === 'completed') return 'inv_closed';
  if (later) return came ? 'inv_all_invoiced' : 'inv_receive_first';
  return came || RECEIVED.includes(s) ? 'inv_not_needed' : 'inv_not_needed_yet';
}
