import type { Amount } from '@/core/amount';
import type { Refused } from '@/core/outbox';
import { textOf } from '@/i18n/i18n';
import { errorText } from '@/ui/errors';
import { money } from '@/ui/format';
import { type Kinds, refusalText, type Told } from '@/ui/toldJobs';
import type { deliveredBody } from './order';

type Delivered = Partial<ReturnType<typeof deliveredBody>>;
type Returned = { reason?: string };

/** The office has changed the order since, so its own screen tells how it stands. */
const about = (id: string): Pick<Told, 'isOver' | 'action'> => ({
  isOver: true,
  action: {
    label: textOf('delivery.open_order'),
    opens: { pathname: '/courier/order/[id]', params: { id } },
  },
});

/** Why the books don't have it as the courier has done it. */
export const courierRefusal = (refused: Refused) =>
  refusalText(refused, (e) =>
    errorText(e, {
      keys: (code) => [`mobile.courier.${code}`],
      values: ({ taken, due }) => ({ taken: money(taken as Amount), due: money(due as Amount) }),
    }),
  );

/** What a courier has done without a network. */
export const COURIER_WRITES: Kinds = {
  courier_depart: ({ order_id }: { order_id: string }) => ({
    ...about(order_id),
    name: textOf('delivery.st_on_the_way'),
  }),
  courier_delivered: ({ order_id, payment, received_by_name }: Delivered & { order_id: string }, refused) => ({
    ...about(order_id),
    name: textOf('mobile.courier.delivered'),
    reason: courierRefusal(refused),
    more: [payment && textOf(`mobile.pos2.pay_${payment}`), received_by_name],
  }),
  courier_returned: ({ order_id, reason }: Returned & { order_id: string }) => ({
    ...about(order_id),
    name: textOf('mobile.courier.returned'),
    more: [reason],
  }),
};
