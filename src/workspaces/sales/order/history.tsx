import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Note } from '@/ui/cards';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Timeline } from '@/ui/timeline';
import type { SalesOrder } from '../orderRecord';
import { fetchStatusLog, type OrderStatusLogEntry } from '../orders';
import { useBeside } from './useOrderCard';

const statusText = (status: string) => codeText('mobile.sales2.st_', status);

/** What has happened to an order; an action without a name of its own tells the statuses. */
export function actionText({ action, from_status: from, to_status: to }: OrderStatusLogEntry): string {
  const moved = from && from !== to ? `${statusText(from)} → ${statusText(to)}` : statusText(to);
  return codeText('mobile.sales2.act_', action, moved);
}

export function OrderHistory({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const { data, answered } = useBeside(order, () => fetchStatusLog(order.id));
  const steps = [...(data ?? [])].reverse().map((entry) => ({
    text: actionText(entry),
    sub: [entry.reason, joined(fmtDateTime(entry.at), entry.actor_name || t('mobile.sales2.system'))]
      .filter(Boolean)
      .join('\n'),
    icon: 'circle-small' as const,
  }));
  if (!answered) return null;
  return (
    <Panel>{steps.length > 0 ? <Timeline steps={steps} /> : <Note>{t('mobile.sales2.history_empty')}</Note>}</Panel>
  );
}
