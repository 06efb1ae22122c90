import { useRouter } from 'expo-router';
import { textOf } from '@/i18n/i18n';
import { fmtDate, joined, NONE } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { ListRow } from '@/ui/rows';
import type { Tone } from '@/ui/theme';
import { amountsOf } from './orderAmounts';
import { deliveryKey, flowText, flowTone } from './orderFlow';
import type { SalesOrder } from './orderRecord';

const SOURCES: Record<string, [IconName, Tone]> = {
  portal: ['web', 'teal'],
  expeditor: ['truck-outline', 'green'],
};

/** An order in the office's list. */
export function OrderRow({ order }: { order: SalesOrder }) {
  const router = useRouter();
  const [icon, tint] = SOURCES[order.source ?? ''] ?? ['clipboard-text-outline', 'purple'];
  const delivery = deliveryKey(order);
  return (
    <ListRow
      icon={icon}
      tint={tint}
      title={`${order.doc_no || NONE} · ${order.customer_name || NONE}`}
      subtitle={joined(
        fmtDate(order.entry_date || order.created_at),
        delivery && textOf(delivery),
        order.handover_expeditor_name || order.deliverer_name,
      )}
      badge={{ label: flowText(order), tone: flowTone(order) }}
      lines={3}
      subLines={3}
      value={amountsOf(order)(order.total)}
      onPress={() => router.navigate({ pathname: '/manage/sales/orders/[id]', params: { id: order.id } })}
    />
  );
}
