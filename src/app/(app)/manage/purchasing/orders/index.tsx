import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { inCurrency, useStatusLabel } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { statusTone } from '@/ui/theme';
import { fetchOrderPage } from '@/workspaces/purchasing/orders';

export default function PurchaseOrdersList() {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'po.write'));
  return (
    <DataList
      loadPage={fetchOrderPage}
      keyExtractor={(order) => order.id}
      add={writes ? { label: t('mobile.purchasing.new_title'), to: '/manage/purchasing/new-order' } : null}
      searchText={(order) => [order.doc_no, order.supplier_name].filter(Boolean).join(' ')}
      emptyText={t('mobile.purchasing.po_no_orders')}
      renderItem={(order) => (
        <ListRow
          icon="clipboard-list-outline"
          tint="purple"
          title={order.doc_no ?? 'PO'}
          subtitle={order.supplier_name ?? '—'}
          badge={{ label: statusLabel(order.status), tone: statusTone(order.status) }}
          value={inCurrency(order.total, order.currency_code)}
          onPress={() => router.navigate({ pathname: '/manage/purchasing/orders/[id]', params: { id: order.id } })}
        />
      )}
    />
  );
}
