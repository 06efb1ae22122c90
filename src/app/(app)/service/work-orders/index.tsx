import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { type Tone, toneOf } from '@/ui/theme';
import { WO_TONE, woStatusText } from '@/workspaces/service/texts';
import { fetchWorkOrders, type Priority, type WorkOrderRow } from '@/workspaces/service/workOrders';

const FILTERS = ['all', 'draft', 'assigned', 'in_progress', 'billing_ready', 'invoiced'] as const;

/** The work orders, by status. */
export default function WorkOrders() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<(typeof FILTERS)[number]>('all');
  const creates = useAuthStore(({ claims }) => hasPerm(claims, 'work_order.create'));
  return (
    <DataList
      key={status}
      load={() => fetchWorkOrders(status === 'all' ? undefined : status)}
      keyExtractor={({ id }) => id}
      searchText={(one) => joined(one.wo_no, one.customer_name, one.technician_name, one.service_type)}
      renderItem={(order) => <OrderRow order={order} />}
      emptyText={t('mobile.svc2.wo.empty')}
      add={creates ? { label: t('mobile.svc2.wo.new'), to: '/service/work-orders/new' } : null}
      header={
        <ChipSet
          scroll
          look="tint"
          options={FILTERS}
          value={status}
          onChange={setStatus}
          labelOf={(one) => (one === 'all' ? t('mobile.svc2.all') : woStatusText(one))}
        />
      }
    />
  );
}

const URGENCY: Partial<Record<Priority, Tone>> = { urgent: 'red', high: 'orange' };

function OrderRow({ order }: { order: WorkOrderRow }) {
  const router = useRouter();
  const { id, status, planned_date } = order;
  return (
    <ListRow
      icon="clipboard-text-outline"
      tint={URGENCY[order.priority] ?? 'purple'}
      title={order.customer_name || '—'}
      subtitle={joined(order.wo_no, order.technician_name, order.service_type, planned_date && fmtDate(planned_date))}
      subLines={3}
      value={money(order.total_cost)}
      badge={{ label: woStatusText(status), tone: toneOf(WO_TONE, status) }}
      onPress={() => router.navigate({ pathname: '/service/work-orders/[id]', params: { id } })}
    />
  );
}
