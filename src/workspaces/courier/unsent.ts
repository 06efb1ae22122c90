import { textOf } from '@/i18n/i18n';
import type { Kinds } from '@/ui/unsentJobs';
import type { deliveredBody } from './order';

type Delivered = Partial<ReturnType<typeof deliveredBody>>;

/** What a courier has done without a network. */
export const COURIER_WRITES: Kinds = {
  courier_depart: () => ({ name: textOf('delivery.st_on_the_way') }),
  courier_delivered: ({ payment, received_by_name }: Delivered) => ({
    name: textOf('mobile.courier.delivered'),
    more: [payment && textOf(`mobile.pos2.pay_${payment}`), received_by_name],
  }),
  courier_returned: ({ reason }: { reason?: string }) => ({ name: textOf('mobile.courier.returned'), more: [reason] }),
};
