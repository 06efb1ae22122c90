import type { OutboxJob, Refused } from '@/core/outbox';
import { textOf } from '@/i18n/i18n';
import { type Kinds, refusalText, type Told } from '@/ui/toldJobs';
import { courierErr } from './errors';
import type { deliveredBody } from './order';

type Delivered = Partial<ReturnType<typeof deliveredBody>>;
type Returned = { reason?: string };

const isOtherSum = (refused: Refused) => typeof refused !== 'string' && refused.code === 'other_amount';

/** The office has changed the order since, so its own screen tells how it stands. */
function about(id: string, refused: Refused, status: OutboxJob['status']): Pick<Told, 'reason' | 'isOver' | 'action'> {
  const msg = refusalText(refused, courierErr);
  return {
    reason: status === 'failed' && !isOtherSum(refused) ? textOf('mobile.courier.conflict', { msg }) : msg,
    isOver: true,
    action: {
      label: textOf('delivery.open_order'),
      opens: { pathname: '/courier/order/[id]', params: { id } },
    },
  };
}

/** What the books lack: the delivery, or only the money as it was taken. */
const lacking = (refused: Refused) =>
  textOf(isOtherSum(refused) ? 'mobile.route.amount_received' : 'mobile.courier.delivered');

/** What a courier has done without a network. */
export const COURIER_WRITES: Kinds = {
  courier_depart: ({ order_id }: { order_id: string }, refused, status) => ({
    ...about(order_id, refused, status),
    name: textOf('delivery.st_on_the_way'),
  }),
  courier_delivered: ({ order_id, payment, received_by_name }: Delivered & { order_id: string }, refused, status) => ({
    ...about(order_id, refused, status),
    name: lacking(refused),
    more: [payment && textOf(`mobile.pos2.pay_${payment}`), received_by_name],
  }),
  courier_returned: ({ order_id, reason }: Returned & { order_id: string }, refused, status) => ({
    ...about(order_id, refused, status),
    name: textOf('mobile.courier.returned'),
    more: [reason],
  }),
};
