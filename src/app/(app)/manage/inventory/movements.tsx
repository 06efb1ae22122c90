import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { colors, TINT } from '@/ui/theme';
import { reasonText } from '@/workspaces/inventory/ledger';
import { fetchMovements, type StockMovement } from '@/workspaces/inventory/stock';

/** What has moved last in the whole company. */
export default function MovementsList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={fetchMovements}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <MovementRow row={row} />}
      searchText={(row) => [row.product_name, row.ref_doc_no, row.location_name].join(' ')}
      emptyText={t('mobile.mgmt.empty_movements')}
    />
  );
}

function MovementRow({ row }: { row: StockMovement }) {
  const isIn = row.direction === 'in';
  return (
    <ListRow
      icon={isIn ? 'arrow-down' : 'arrow-up'}
      tint={isIn ? 'green' : 'red'}
      title={row.product_name || '—'}
      subtitle={joined(reasonText(row.reason), row.location_name, fmtDate(row.ts))}
      value={(isIn ? '+' : '−') + serverQty(row.qty)}
      valueColor={isIn ? TINT.green.fg : colors.danger}
    />
  );
}
