import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, NONE, serverQty } from '@/ui/format';
import { FilterChips } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { unitText } from '@/workspaces/manufacturing/bom/units';
import { fetchProductionOrders, type ProductionOrderRow } from '@/workspaces/manufacturing/productionOrders';
import { PO_STATUSES, PO_TONE, poStatusText } from '@/workspaces/manufacturing/texts';

const FILTERS = ['all', ...PO_STATUSES] as const;

/** What the company makes, has made and is going to make. */
export default function ProductionOrders() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<(typeof FILTERS)[number]>('all');
  const creates = useAuthStore(({ claims }) => hasPerm(claims, 'production_order.create'));
  return (
    <DataList
      key={status}
      load={() => fetchProductionOrders(status === 'all' ? undefined : status)}
      keyExtractor={({ id }) => id}
      searchText={({ po_no, product_name }) => `${po_no} ${product_name ?? ''}`}
      renderItem={(order) => <Row order={order} />}
      emptyText={t('mobile.mfg2.po.empty')}
      add={creates ? { label: t('mobile.mfg2.po.new'), to: '/manufacturing/production/new' } : null}
      header={
        <FilterChips
          options={FILTERS.map((key) => ({ key, label: key === 'all' ? t('mobile.mfg2.all') : poStatusText(key) }))}
          value={status}
          onChange={setStatus}
        />
      }
    />
  );
}

function Row({ order }: { order: ProductionOrderRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, status, is_late, due_date, priority } = order;
  const tone = toneOf(PO_TONE, status);
  return (
    <ListRow
      icon="clipboard-list-outline"
      tint={tone}
      title={joined(order.po_no, order.product_name || NONE)}
      subtitle={joined(
        `${serverQty(order.accepted_qty)} / ${serverQty(order.planned_qty)} ${unitText(order.uom)}`,
        due_date && `${t(is_late ? 'mobile.mfg2.po.late' : 'mobile.mfg2.po.due')} ${fmtDate(due_date)}`,
        priority !== null && priority !== 3 && codeText('mobile.mfg2.prio.', String(priority)),
      )}
      subLines={3}
      badge={{ label: poStatusText(status), tone: is_late ? 'red' : tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/production/[id]', params: { id } })}
    />
  );
}
