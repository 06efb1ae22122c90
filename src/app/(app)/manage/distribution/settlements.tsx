import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useParams } from '@/ui/useParams';
import { type ConsignmentSettlement, fetchSettlements } from '@/workspaces/distribution/settlements';
import { settlementBadge, useOpenSettlement, useSettlementStatus } from '@/workspaces/distribution/status';

const CHIPS = ['all', 'pending_approval', 'rejected', 'draft', 'posted'] as const;

export default function SettlementsScreen() {
  const { t } = useTranslation();
  const { filter } = useParams<{ filter?: string }>();
  const [chosen, setChosen] = useState(() => CHIPS.find((chip) => chip === filter) ?? 'all');
  const statusText = useSettlementStatus();
  const open = useOpenSettlement();

  const subtitle = ({ status, reject_reason, doc_no, customer_name, ...row }: ConsignmentSettlement) =>
    status === 'rejected' && reject_reason
      ? t('mobile.dist.reject_reason', { reason: reject_reason })
      : joined(
          doc_no,
          customer_name && !(row.location_name ?? '').includes(customer_name) ? customer_name : null,
          fmtDate(row.settlement_date),
        );
  return (
    <DataList
      key={chosen}
      load={() => fetchSettlements(chosen === 'all' ? {} : { status: chosen })}
      keyExtractor={(row) => row.id}
      header={
        <ChipSet
          scroll
          options={CHIPS}
          value={chosen}
          onChange={setChosen}
          labelOf={(chip) => (chip === 'all' ? t('mobile.mgmt.counts_all') : statusText(chip))}
        />
      }
      searchText={(row) => [row.doc_no, row.location_name, row.customer_name].map((text) => text ?? '').join(' ')}
      emptyText={t('cons.settle.empty')}
      renderItem={(row) => (
        <ListRow
          icon="clipboard-check-outline"
          tint="blue"
          title={row.location_name || row.doc_no || '—'}
          subtitle={subtitle(row)}
          badge={settlementBadge(row.status)}
          value={row.status === 'draft' ? undefined : money(row.sold_total)}
          onPress={() => open(row)}
        />
      )}
    />
  );
}
