import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { fmtDate, serverQty, uom } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { statusTone } from '@/ui/theme';
import { DocList, NO_FILTER } from '@/workspaces/inventory/docList';
import { fetchStockTransfers, type StockTransfer } from '@/workspaces/inventory/transfers';

export default function TransfersList() {
  const { t } = useTranslation();
  const may = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  return (
    <DocList
      statuses={['draft', 'confirmed', 'cancelled'] as const}
      statusText={(status) => t(`mobile.inv2.tr.status_${status}`)}
      start={NO_FILTER}
      placeTitle={t('inventory.filter_location')}
      load={({ status, ...filter }) => fetchStockTransfers(status, filter)}
      row={(row) => <Row row={row} />}
      search={(row) => [row.doc_no, row.product_name, row.from_location_name, row.to_location_name]}
      empty={t('mobile.mgmt.empty_transfers')}
      add={may ? { label: t('mobile.inv2.tr.new'), to: '/manage/inventory/transfers/new' } : null}
    />
  );
}

function Row({ row }: { row: StockTransfer }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, status, product_name, transfer_date, from_location_name, to_location_name } = row;
  const way = `${from_location_name || '?'} → ${to_location_name || '?'}`;
  return (
    <ListRow
      icon="truck-outline"
      tint="blue"
      title={product_name || '—'}
      subLines={4} // where it goes stands last
      subtitle={`${doc_no ?? ''} · ${fmtDate(transfer_date)} · ${way}`}
      badge={{ label: t(`mobile.inv2.tr.status_${status}`), tone: statusTone(status) }}
      value={`${serverQty(row.qty)} ${uom(row.unit)}`.trim()}
      onPress={() => router.navigate({ pathname: '/manage/inventory/transfers/[id]', params: { id } })}
    />
  );
}
