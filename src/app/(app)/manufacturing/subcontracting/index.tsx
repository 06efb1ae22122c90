import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money, NONE, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { fetchSubcontracts, type Subcontract } from '@/workspaces/manufacturing/subcontracts';
import { SC_TONE, scStatusText } from '@/workspaces/manufacturing/texts';

/** What others make from the company's materials. */
export default function Subcontracts() {
  const { t } = useTranslation();
  const creates = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.subcontract'));
  return (
    <DataList
      load={fetchSubcontracts}
      keyExtractor={({ id }) => id}
      searchText={({ sc_no, supplier_name, product_name }) => `${sc_no} ${supplier_name ?? ''} ${product_name ?? ''}`}
      renderItem={(order) => <Row order={order} />}
      emptyText={t('mobile.mfg2.ro.sub_empty')}
      add={creates ? { label: t('mobile.mfg2.ctl.sc.new_title'), to: '/manufacturing/subcontracting/new' } : null}
    />
  );
}

function Row({ order }: { order: Subcontract }) {
  const router = useRouter();
  const { id, status } = order;
  const tone = toneOf(SC_TONE, status);
  return (
    <ListRow
      icon="truck-outline"
      tint={tone}
      title={joined(order.sc_no, order.product_name || NONE)}
      lines={3}
      subtitle={joined(
        order.supplier_name,
        `${serverQty(order.received_qty)} / ${serverQty(order.qty)}`,
        order.due_date && fmtDate(order.due_date),
      )}
      subLines={3}
      value={money(order.total_cost)}
      badge={{ label: scStatusText(status), tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/subcontracting/[id]', params: { id } })}
    />
  );
}
