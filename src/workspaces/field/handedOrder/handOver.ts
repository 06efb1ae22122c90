import { type ApiError, isRefusal } from '@/core/api';
import { timeLimit } from '@/core/timeLimit';
import { deliverHandedOrder, fetchHandedOrders, type HandedDelivery, type HandedOrder } from '../handedOrders';

const LOOK = 10_000;

export const findHandedOrder = async (id: string, signal?: AbortSignal): Promise<HandedOrder | null> =>
  (await fetchHandedOrders(signal)).find((order) => order.id === id) ?? null;

/** Closes an order at its customer's. A refused second try, whose first one went through, is no failure. */
export async function handOver(id: string, delivery: HandedDelivery): Promise<HandedOrder> {
  try {
    return (await deliverHandedOrder({ id, delivery })) as HandedOrder; // after a lost answer only a closed one counts
  } catch (e) {
    if (!isRefusal(e) || ![404, 409, 410].includes((e as ApiError).status)) throw e;
    const order = await timeLimit(LOOK, (signal) => findHandedOrder(id, signal)).catch(() => null);
    if (order?.status !== 'completed') throw e;
    return order;
  }
}
