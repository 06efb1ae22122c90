import { BECOMES, type CourierAction } from './actions';
import type { DeliveryOrder, DeliveryStatus, Place } from './calls';

const OPEN: readonly DeliveryStatus[] = ['new', 'picking', 'on_the_way'];

/** The status that the courier sees: what he has done counts also while it waits to be sent. */
export const statusOf = (order: DeliveryOrder, queued: CourierAction | undefined): DeliveryStatus =>
  queued ? BECOMES[queued] : order.status;

export const isPrepaid = (order: DeliveryOrder) => order.payment_type === 'prepaid';
export const isToCollect = (order: DeliveryOrder, status: DeliveryStatus) => !isPrepaid(order) && OPEN.includes(status);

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
