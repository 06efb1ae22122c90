import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { decimal, fmtDate, joined, money, NONE, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchRepackings, type Repacking } from '@/workspaces/manufacturing/conversions';

/** What was put into other packs. */
export default function Repackings() {
  const { t } = useTranslation();
  const creates = useAuthStore(({ claims }) => hasPerm(claims, 'repacking.create'));
  return (
    <DataList
      load={fetchRepackings}
      keyExtractor={({ id }) => id}
      searchText={({ rp_no, source_name, output_name }) => `${rp_no} ${source_name ?? ''} ${output_name ?? ''}`}
      renderItem={(one) => <Row one={one} />}
      emptyText={t('mobile.mfg2.rp.empty')}
      add={creates ? { label: t('mobile.mfg2.rp.new'), to: '/manufacturing/repacking/new' } : null}
    />
  );
}

function Row({ one }: { one: Repacking }) {
  const { t } = useTranslation();
  const { unit_cost: cost } = one;
  return (
    <ListRow
      icon="package-variant"
      tint="orange"
      title={`${serverQty(one.output_qty)} × ${one.output_name || NONE}`}
      subtitle={joined(one.rp_no, `${serverQty(one.source_qty)} × ${one.source_name || NONE}`, fmtDate(one.created_at))}
      subLines={3}
      value={money(one.total_cost)}
      badge={
        cost === null || cost === undefined
          ? undefined
          : { label: `${t('mobile.mfg2.rp.per_pack')}: ${decimal(cost, 4)} ₼`, tone: 'purple' }
      }
    />
  );
}
