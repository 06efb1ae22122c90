import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money, NONE, serverQty, unbroken } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { type Disassembly, fetchDisassemblies } from '@/workspaces/manufacturing/conversions';

/** What was taken apart, and what has become of it. */
export default function Disassemblies() {
  const { t } = useTranslation();
  const creates = useAuthStore(({ claims }) => hasPerm(claims, 'disassembly.create'));
  return (
    <DataList
      load={fetchDisassemblies}
      keyExtractor={({ id }) => id}
      searchText={({ do_no, source_name, outputs }) =>
        [do_no, source_name ?? '', ...outputs.map(({ output_name }) => output_name ?? '')].join(' ')
      }
      renderItem={(one) => <Row one={one} />}
      emptyText={t('mobile.mfg2.da.empty')}
      add={creates ? { label: t('mobile.mfg2.da.new'), to: '/manufacturing/disassembly/new' } : null}
    />
  );
}

function Row({ one }: { one: Disassembly }) {
  const { t } = useTranslation();
  const outputs = one.outputs.map(
    ({ qty, output_name, allocated_cost }) =>
      `${serverQty(qty)} × ${output_name || t('mobile.mfg2.da.waste')} ${money(allocated_cost)}`,
  );
  return (
    <ListRow
      icon="call-split"
      tint="pink"
      title={`${serverQty(one.source_qty)} × ${one.source_name || NONE}`}
      subtitle={unbroken(joined(one.do_no, fmtDate(one.created_at), ...outputs))}
      subLines={3 + outputs.length}
      value={money(one.total_cost)}
    />
  );
}
