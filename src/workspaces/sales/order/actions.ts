import type { ParseKeys } from 'i18next';
import { isForeign } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { SalesOrder, SalesOrderLine } from '../orderRecord';
import {
  awaitsDecision,
  by,
  byAgent,
  byCourier,
  courierActive,
  isField,
  isHanded,
  isOfficePickup,
  isPortal,
  isPrepared,
  type OrderRights,
} from './rules';

/** One thing that can be done with an order now. */
export type OrderAction = {
  key: string;
  /** The key of its text. */
  label: ParseKeys;
  /** The key of what stands before it, such as "give it now". */
  lead?: ParseKeys;
  /** It settles a step, so it carries a check mark. */
  settles?: boolean;
  green?: boolean;
  /** It turns the order into a sale, paid for in this way. */
  tender?: Tender;
};
export type Tender = 'cash' | 'card' | 'credit';

/** How an order is paid for when its goods are not left on account. */
export const tenderOf = ({ payment_terms }: SalesOrder) => (payment_terms === 'card' ? 'card' : 'cash');

/** The two ways to give the goods to the customer, the more likely one first; `delivered`: they are with him already. */
export function giveActs(order: SalesOrder, rights: OrderRights, delivered: boolean): OrderAction[] {
  if (!rights.complete) return [];
  const onAccount = !['cash', 'card'].includes(order.payment_terms ?? '');
  const texts: ParseKeys[] = delivered
    ? ['mobile.sales2.deliver_pay', 'mobile.sales2.deliver_credit']
    : ['mobile.sales2.give_pay', onAccount ? 'mobile.sales2.give_credit_main' : 'mobile.sales2.give_credit'];
  const paid: OrderAction = { key: 'pay', label: texts[0], green: true, tender: tenderOf(order) };
  const owed: OrderAction = { key: 'credit', label: texts[1], green: true, tender: 'credit' };
  return onAccount ? [owed, { ...paid, label: 'mobile.sales2.give_pay_alt' }] : [paid, owed];
}

type Offer = { main?: OrderAction; extras: OrderAction[] };
const NOTHING: Offer = { extras: [] };
const inTurn = ([main, ...extras]: OrderAction[]): Offer => ({ main, extras });
/** The likelier way alone, in front of the step that would come next. */
const ahead = ([give]: OrderAction[], key: string, lead: ParseKeys) => (give ? [{ ...give, key, lead }] : []);

/** The next step of an order, and what else can be done instead of it. */
function nextOf(order: SalesOrder, rights: OrderRights): Offer {
  const { status } = order;
  const courier = by(order, 'courier');
  if (status === 'draft') {
    if (!rights.decide) return NOTHING;
    const waits = order.approval_required && !rights.approve;
    return inTurn([{ key: 'confirm', label: waits ? 'mobile.sales2.send_approval' : 'mobile.sales2.confirm' }]);
  }
  if (awaitsDecision(order) && rights.approve) {
    const key = isPortal(order) && status === 'submitted' ? 'accept' : 'approve';
    return {
      main: { key, label: `mobile.sales2.${key}`, settles: true, green: true },
      extras: isPortal(order) ? [{ key: 'change', label: 'mobile.sales2.change_send' }] : [],
    };
  }
  if (isOfficePickup(order) && isPrepared(order)) return inTurn(giveActs(order, rights, false));
  if (status === 'confirmed' || (status === 'preparing' && !byAgent(order))) {
    const pick = isField(order) ? 'mobile.sales2.start_picking' : 'mobile.sales2.start_prep';
    const step: OrderAction =
      status === 'confirmed'
        ? { key: 'prep', label: pick }
        : { key: 'ready', label: 'mobile.sales2.mark_ready', settles: true };
    const gives = byAgent(order) || byCourier(order) ? [] : giveActs(order, rights, courier);
    return { main: rights.dispatch ? step : undefined, extras: ahead(gives, 'now', 'mobile.sales2.give_now') };
  }
  if (byCourier(order) && (courierActive(order) || status === 'ready')) {
    const gives = courierActive(order) ? [] : giveActs(order, rights, true);
    return { extras: ahead(gives, 'self', 'mobile.sales2.courier_self') };
  }
  if (status !== 'ready' && !isHanded(order)) return NOTHING;
  return inTurn(giveActs(order, rights, isHanded(order) || courier));
}

/** What can be done with an order. Where its goods can be given away (`gives`), a credit may finance them. */
export function actionsOf(order: SalesOrder, rights: OrderRights): Offer & { gives: boolean } {
  const { main, extras } = nextOf(order, rights);
  const gives = [main, ...extras].some((action) => action?.tender);
  const credits: OrderAction[] = [
    { key: 'pcredit', label: 'mobile.sales2.cr.give_partner' },
    { key: 'icredit', label: 'mobile.sales2.cr.give_internal' },
  ];
  return {
    main,
    extras: gives && rights.lend && !isForeign(order.currency_code) ? [...extras, ...credits] : extras,
    gives,
  };
}

/** What can be proposed of a line in place of the ordered quantity: no more than there is. */
export function defaultNewQty({ qty, alt_unit, base_qty, available_stock }: SalesOrderLine): string {
  const ordered = numberOf(qty);
  const stock = Math.max(0, numberOf(available_stock));
  const each = (numberOf(base_qty) || ordered) / ordered;
  const there = alt_unit && ordered > 0 ? Math.floor(stock / each + 1e-9) : stock;
  return String(Math.min(ordered, there));
}
