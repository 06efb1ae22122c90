import { type ApiError, clockAhead, isRefusal } from '@/core/api';
import { lookNow, UnsureError } from '@/core/sendOnce';
import { timeLimit } from '@/core/timeLimit';
import { numberOf, roundMoney } from '@/ui/numbers';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { afterEdit, fetchSalesOrder } from '@/workspaces/sales/orders';
import { type DeliveryPayment, deliverOrder } from './orders';
import { fetchMyPayments, fetchPayment, type PaymentRow } from './payments';

const SEND = 30_000;
const LOOK = 10_000;
const MINUTE = 60_000;

export type Delivery = {
  order: SalesOrder;
  payment: PaymentRow | null;
  /** The order is delivered, but the money that was taken stands nowhere. */
  unpaid: boolean;
};

/** The money of a delivery whose answer was lost, among what the agent has taken since it was sent. */
async function findPayment(order: SalesOrder, sent: DeliveryPayment, opened: number) {
  // Both times are the server's, where the order tells when it was delivered.
  const since = (Date.parse(order.step_times?.completed ?? '') || opened - clockAhead()) - MINUTE;
  const rows = await lookNow((signal) => fetchMyPayments(1, signal));
  return rows.find(
    (row) =>
      row.customer_id === order.customer_id &&
      row.method === sent.method &&
      roundMoney(numberOf(row.amount)) === Number(sent.amount) &&
      Date.parse(row.taken_at) >= since,
  );
}

/**
 * Delivers an order, with the money taken for it. After a lost answer, or the refusal of a second try, the order itself
 * tells whether it has been delivered. `since` is when the first try began.
 */
export async function deliver(id: string, payment?: DeliveryPayment, since = Date.now()): Promise<Delivery> {
  await afterEdit(id);
  const look = () => lookNow((signal) => fetchSalesOrder(id, signal));
  /** Nobody can say yet what has come of it: the next press looks again. */
  const unsure = (): never => {
    const settle = async () => (await look()).status === 'completed';
    throw Object.assign(new UnsureError('unknown'), payment ? null : { settle });
  };
  try {
    const { order, payment_id, payment_status } = await timeLimit(SEND, (signal) => deliverOrder(id, payment, signal));
    const kind = payment_status === 'pending' ? 'request' : 'payment';
    const row = payment_id
      ? await timeLimit(LOOK, (signal) => fetchPayment(kind, payment_id, signal)).catch(() => null)
      : null;
    return { order, payment: row, unpaid: false };
  } catch (e) {
    if (isRefusal(e) && ![404, 409, 410].includes((e as ApiError).status)) throw e;
    const order = await look().catch((failure) => (isRefusal(failure) ? null : unsure()));
    if (order?.status !== 'completed') throw e;
    if (!payment) return { order, payment: null, unpaid: false };
    const found = await findPayment(order, payment, since).catch(unsure);
    return { order, payment: found ?? null, unpaid: !found };
  }
}
