import { Pill } from '@/ui/rows';
import type { Tone } from '@/ui/theme';
import type { DeliveryStatus } from '@/workspaces/courier/calls';
import type { OfficeOrder } from './orders';
import { useDeliveryText } from './text';

/** Still on its way to the customer. */
export const ACTIVE: readonly DeliveryStatus[] = ['new', 'picking', 'on_the_way'];

export const STATUS_TONE: Record<string, Tone> = {
  new: 'blue',
  picking: 'orange',
  on_the_way: 'purple',
  delivered: 'green',
  returned: 'red',
  cancelled: 'grey',
};

/** What the office gives as the reason. */
export const RETURN_REASONS = ['not_home', 'refused', 'wrong_address', 'no_money', 'damaged', 'other'] as const;
export const CANCEL_REASONS = ['customer_cancelled', 'out_of_stock', 'duplicate', 'wrong_price', 'other'] as const;

export function StatusPill({ status }: { status: string }) {
  const { dl } = useDeliveryText();
  return <Pill label={dl(`st_${status}`)} tone={STATUS_TONE[status] ?? 'grey'} />;
}

/** How an order is to be paid, and how it was in the end. */
export function usePayText() {
  const { dl } = useDeliveryText();
  return ({ on_credit, payment_type, paid_with }: Pick<OfficeOrder, 'on_credit' | 'payment_type' | 'paid_with'>) => {
    if (on_credit) return dl('pay_credit');
    const planned = dl(`pay_${payment_type}`);
    return paid_with && paid_with !== payment_type ? `${planned} → ${dl(`pay_${paid_with}`)}` : planned;
  };
}
