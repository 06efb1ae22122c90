import { type Claims, hasPerm } from '@/core/session';
import { numberOf, roundMoney } from '@/ui/numbers';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import type { OrderFlowSettings } from '../orders';

// What a user may do with an order. The server has the last word; these rules show and hide what leads there.

/** From these states an order can be handed to its customer. */
export const TO_DELIVER = ['confirmed', 'preparing', 'ready', 'handed_to_expeditor', 'expeditor_received'];
/** The orders that the warehouse has handed over have a list of their own. */
const HANDED = ['handed_to_expeditor', 'expeditor_received'];

const isAgent = (claims: Claims | null) => claims?.role === 'expeditor';
const isOwn = (order: SalesOrder, claims: Claims | null) => Boolean(claims?.sub) && order.created_by === claims?.sub;

export function canDeliver(order: SalesOrder, claims: Claims | null): boolean {
  if (order.source !== 'expeditor' || order.expeditor_type === 'van_sale') return false;
  if (!TO_DELIVER.includes(order.status) || !claims?.sub || !hasPerm(claims, 'sales_orders.write')) return false;
  return isOwn(order, claims) || order.handover_expeditor_id === claims.sub || hasPerm(claims, 'sales_orders.approve');
}

export const dueToDeliver = (order: SalesOrder, claims: Claims | null, today: string): boolean =>
  canDeliver(order, claims) &&
  !HANDED.includes(order.status) &&
  (order.delivery_date || order.entry_date).slice(0, 10) <= today;

export function canEditOrder(order: SalesOrder, claims: Claims | null): boolean {
  if (!hasPerm(claims, 'sales_orders.write')) return false;
  if (!isAgent(claims)) return ['draft', 'confirmed'].includes(order.status);
  return (
    hasPerm(claims, 'sales.order.edit_pending') &&
    isOwn(order, claims) &&
    ['draft', 'submitted', 'rejected'].includes(order.status)
  );
}

/**
 * What is sold in another unit than its stock is kept in, such as a box. The phone orders in that of the stock only: an order
 * with such a line is changed on the web.
 */
export const inOtherUnit = (order: SalesOrder) => order.lines?.find((line) => line.alt_unit);

export const canDeleteDraft = (order: SalesOrder, claims: Claims | null): boolean =>
  order.status === 'draft' && hasPerm(claims, 'sales.order.delete_draft') && (!isAgent(claims) || isOwn(order, claims));

/** Whether the office need not look at a new order of this total. */
export function orderSkipsApproval(settings: OrderFlowSettings, total: number): boolean {
  if (!settings.approval_expeditor || settings.approver_own_skip) return true;
  const most = settings.auto_approve_max;
  return most !== null && most !== undefined && roundMoney(total) <= numberOf(most);
}
