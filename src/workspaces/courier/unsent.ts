import type { Amount } from '@/core/amount';
import type { Refused } from '@/core/outbox';
import { textOf } from '@/i18n/i18n';
import { type Kinds, refusalText, type Told } from '@/ui/toldJobs';
import { courierErr } from './errors';
import type { deliveredBody } from './order';

type Delivered = Partial<ReturnType<typeof deliveredBody>>;
type Returned = { reason?: string };

/** The office has changed the order since, so its own screen tells how it stands. */
const about = (id: string, refused: Refused): Pick<Told, 'reason' | 'isOver' | 'action'> => ({
  reason: refusalText(refused, courierErr),
  isOver: true,
  action: {
    label: textOf('delivery.open_order'),
    opens: { pathname: '/courier/order/[id]', params: { id } },
  },
});

/** What the books lack: the delivery, or only the money as it was taken. */
const lacking = (refused: Refused): Pick<Told, 'name' | 'sum'> =>
  typeof refused !== 'string' && refused.code === 'other_amount'
    ? { name: textOf('mobile.route.amount_received'), sum: refused.taken as Amount }
    : { name: textOf('mobile.courier.delivered') };

/** What a courier has done without a network. */
export const COURIER_WRITES: Kinds = {
  courier_depart: ({ order_id }: { order_id: string }, refused) => ({
    ...about(order_id, refused),
    name: textOf('delivery.st_on_the_way'),
  }),
  courier_delivered: ({ order_id, payment, received_by_name }: Delivered & { order_id: string }, refused) => ({
    ...about(order_id, refused),
    ...lacking(refused),
    more: [payment && textOf(`mobile.pos2.pay_${payment}`), received_by_name],
  }),
  courier_returned: ({ order_id, reason }: Returned & { order_id: string }, refused) => ({
    ...about(order_id, refused),
    name: textOf('mobile.courier.returned'),
    more: [reason],
  }),
};
