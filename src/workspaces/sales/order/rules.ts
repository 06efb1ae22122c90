import type { Claims } from '@/core/session';
import { hasPerm } from '@/core/session';
import type { DeliveryMethod, OrderStatus, SalesOrder } from '../orderRecord';
import { COURIER_ACTIVE } from '../orders';

// What an order is, and what its reader may do: the questions from which the card works out what it offers.

const isIn = ({ status }: SalesOrder, ...statuses: OrderStatus[]) => statuses.some((one) => one === status);

export const isPortal = (order: SalesOrder) => order.source === 'portal';
export const isField = (order: SalesOrder) => order.source === 'expeditor';
export const isVanSale = (order: SalesOrder) => isField(order) && order.expeditor_type === 'van_sale';
export const by = (order: SalesOrder, method: DeliveryMethod) => order.delivery_method === method;

export const isEnded = (order: SalesOrder) => isIn(order, 'completed', 'cancelled', 'rejected');
/** It waits for the office's decision. */
export const awaitsDecision = (order: SalesOrder) => isIn(order, 'submitted', 'accepted');
/** Between its approval and the moment when the goods leave. */
export const isPrepared = (order: SalesOrder) => isIn(order, 'confirmed', 'preparing', 'ready');
/** An agent has its goods. */
export const isHanded = (order: SalesOrder) => isIn(order, 'handed_to_expeditor', 'expeditor_received');
const OPEN_ORDER_STATUSES: OrderStatus[] = [
  'draft',
  'submitted',
  'accepted',
  'awaiting_customer',
  'confirmed',
  'preparing',
  'ready',
];
export const isOpen = (order: SalesOrder) => isIn(order, ...OPEN_ORDER_STATUSES);

/** An agent brings it, whoever took it. */
export const byAgent = (order: SalesOrder) => by(order, 'expeditor') || isField(order);
export const isOfficePickup = (order: SalesOrder) => !isPortal(order) && !isField(order) && by(order, 'pickup');
/** It goes through the company's own delivery office. */
export const byCourier = (order: SalesOrder) =>
  !isField(order) && by(order, 'courier') && Boolean(order.courier_module);
export const courierActive = ({ courier_delivery }: SalesOrder) =>
  COURIER_ACTIVE.includes(courier_delivery?.status ?? '');

/** What a reader of the card may do, by the permissions that he holds and what his company has. */
export function rightsOf(claims: Claims | null, modules: readonly string[] | null) {
  const may = (...perms: string[]) => hasPerm(claims, ...perms);
  return {
    approve: may('sales_orders.approve'),
    write: may('sales_orders.write'),
    decide: may('sales_orders.write', 'sales_orders.approve'),
    dispatch: may('sales_orders.write', 'delivery.dispatch'),
    resetHandover: may('sales_orders.handover.reset'),
    deleteDraft: may('sales.order.delete_draft'),
    approveGifts: may('sales.gift.approve'),
    returnGoods: may('ar.write'),
    /** Turns orders into sales. */
    complete: may('sales_orders.write', 'pos.use'),
    lend: modules?.includes('credit') === true && may('credit.sell'),
  };
}
export type OrderRights = ReturnType<typeof rightsOf>;

export const isEditable = (order: SalesOrder, { write }: Pick<OrderRights, 'write'>) =>
  write && isIn(order, 'draft', 'confirmed');
