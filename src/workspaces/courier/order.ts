import { numberOf } from '@/ui/numbers';
import { BECOMES, type CourierAction } from './actions';
import type { DeliveryOrder, DeliveryStatus, Place } from './calls';

const OPEN: readonly DeliveryStatus[] = ['new', 'picking', 'on_the_way'];

/** The status that the courier sees: what he has done counts also while it waits to be sent. */
export const statusOf = (order: DeliveryOrder, queued: CourierAction | undefined): DeliveryStatus =>
  queued ? BECOMES[queued] : order.status;

export const isPrepaid = (order: DeliveryOrder) => order.payment_type === 'prepaid';
export const isToCollect = (order: DeliveryOrder, status: DeliveryStatus) => !isPrepaid(order) && OPEN.includes(status);

/** So long a courier waits, before he sets off, to learn whether his load has changed. */
export const LOOK = 4_000;
/** Whether other orders, goods or sums would leave with the courier than he was shown. */
export const isOtherLoad = (shown: DeliveryOrder[], now: DeliveryOrder[]) => loadOf(shown) !== loadOf(now);
const loadOf = (orders: DeliveryOrder[]) =>
  orders
    .map(({ id, lines, total, amount_to_collect }) => {
      const goods = lines.map(({ name, qty }) => `${name} × ${numberOf(qty)}`).sort();
      return JSON.stringify([id, numberOf(total), numberOf(amount_to_collect), goods]);
    })
    .sort()
    .join();

type Delivered = { payment: 'cash' | 'card'; receiver: string; photo: string | null };

/** What goes to the server with a delivery. The amount is the order's: nobody types it. */
export const deliveredBody = (
  order: DeliveryOrder,
  { payment, receiver, photo }: Delivered,
  at: string,
  place: Place | null,
) => ({
  ...(!isPrepaid(order) && { payment }),
  ...(photo && { photo_base64: photo, photo_mime: 'image/jpeg' }),
  ...(receiver.trim() && { received_by_name: receiver.trim() }),
  ...place,
  at,
});
