import { useTranslation } from 'react-i18next';
import { fetchPortalOrders, portalCan, usePortalStore } from '@/core/portal';
import { DataList } from '@/ui/dataList';
import { OrderRow } from '@/workspaces/portal/orderRow';

export default function PortalOrders() {
  const { t } = useTranslation();
  const mayOrder = usePortalStore((s) => portalCan(s.me, 'portal.order'));
  return (
    <DataList
      load={fetchPortalOrders}
      keyExtractor={({ id }) => id}
      renderItem={(order) => <OrderRow order={order} />}
      searchText={({ doc_no }) => doc_no ?? ''}
      emptyText={t('portal.no_orders')}
      add={mayOrder ? { label: t('portal.tab_new_order'), to: '/portal/orders/new' } : null}
    />
  );
}
