import { isRefusal } from '@/core/api';
import { lookNow } from '@/core/sendOnce';
import { onOtherUser } from '@/core/stored';
import { randomUUID } from '@/platform/device';
import { fetchOpenOrders, type NewOrder, openOrder, type RestaurantOrder } from './orders';
import { fetchTables, type RestaurantTable } from './tables';

// An order has the id that the phone gives it. One whose answer was lost keeps it for the next press, which then opens the
// same order; once the board has been read anew, it shows there, and a further press means a further order.

type Sent = { client_uuid: string; isLost: boolean };
const sent = new Map<string, Sent>();
onOtherUser(() => sent.clear());

export async function startOrder(order: Omit<NewOrder, 'client_uuid'>): Promise<RestaurantOrder> {
  const key = JSON.stringify(order);
  const mine = { client_uuid: sent.get(key)?.client_uuid ?? randomUUID(), isLost: false };
  sent.set(key, mine);
  try {
    const opened = await openOrder({ ...order, client_uuid: mine.client_uuid });
    sent.delete(key);
    return opened;
  } catch (e) {
    mine.isLost = true;
    if (isRefusal(e)) sent.delete(key);
    throw e;
  }
}

export type Board = { tables: RestaurantTable[]; orders: RestaurantOrder[] };
/** The tables in use and the open orders. */
export async function fetchBoard(rid: string): Promise<Board> {
  const lost = [...sent].filter(([, { isLost }]) => isLost);
  const [tables, orders] = await Promise.all([fetchTables(rid), fetchOpenOrders(rid)]);
  for (const [key, one] of lost) if (sent.get(key) === one) sent.delete(key);
  return { tables: tables.filter(({ active }) => active), orders };
}

/** The order of a table: the one that a colleague may have opened a moment ago, or a new one. */
export async function orderOfTable(restaurant_id: string, { id, code }: RestaurantTable): Promise<RestaurantOrder> {
  const open = await lookNow((signal) => fetchOpenOrders(restaurant_id, signal));
  const there = open.find(({ table_code }) => table_code === code);
  return there ?? startOrder({ restaurant_id, order_mode: 'dine_in', table_id: id });
}
