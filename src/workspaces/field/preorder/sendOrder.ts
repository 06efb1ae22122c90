import { ApiError } from '@/core/api';
import { refreshSyncCounts } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { isConnected } from '@/platform/network';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';
import { dropOrderEdit } from '@/workspaces/sales/orders';
import { type OrderEdit, queueOrderEdit, updateSalesOrder } from '../orderEdit';

const SEND = 15_000;

/**
 * Saves the change of an order: on the server, or on the phone until there is a network (null). At most one change of an
 * order waits on the phone.
 */
export async function saveOrderEdit(order: SalesOrder, edit: OrderEdit, clientRef: string): Promise<SalesOrder | null> {
  const keep = async () => {
    await queueOrderEdit(order, edit, clientRef);
    refreshSyncCounts().catch(() => {});
    return null;
  };
  if ((await isConnected().catch(() => null)) === false) return keep();
  try {
    const saved = await timeLimit(SEND, (signal) => updateSalesOrder(order, edit, clientRef, signal));
    await dropOrderEdit(order.id).catch(() => {}); // an earlier change is out of date
    return saved;
  } catch (e) {
    if (e instanceof ApiError && e.status !== 401) throw e;
    return keep().catch(() => {
      throw e;
    });
  }
}
