import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { tell } from '@/ui/dialog';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { SelectField } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { DocList, NO_FILTER } from '@/workspaces/inventory/docList';
import {
  fetchWoPlaces,
  fetchWriteoffList,
  type WriteOffFilter,
  type WriteOffListRow,
  writeoffsExportPath,
} from '@/workspaces/inventory/writeoffs';

const ALL = { ...NO_FILTER, category_id: null as string | null };

export default function WriteoffsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const may = useAuthStore((session) => hasPerm(session.claims, 'inventory.writeoff.create'));
  const purposes = useFresh(fetchAllExpenseCategories, { focus: false }).data ?? [];
  const [totals, setTotals] = useState({ of: '', count: 0, cost: null as Amount | null });
  const load = async (filter: WriteOffFilter) => {
    const { items, total_count, total_cost } = await fetchWriteoffList(filter);
    setTotals({ of: JSON.stringify(filter), count: total_count ?? items.length, cost: total_cost ?? null });
    return items;
  };
  return (
    <DocList
      statuses={['draft', 'posted', 'cancelled'] as const}
      statusText={(status) => t(`mobile.inv2.wo.status_${status}`)}
      start={ALL}
      placeTitle={t('mobile.inv2.wo.warehouse')}
      loadPlaces={fetchWoPlaces}
      load={load}
      row={(row) => <Row row={row} />}
      search={(row) => [row.doc_no, row.category_name, row.location_name, row.person_name, row.note]}
      empty={t('mobile.inv2.wo.empty')}
      add={may ? { label: t('mobile.inv2.wo.new'), to: '/manage/inventory/write-offs/new' } : null}
      actions={(filter) => (
        <>
          <HeaderSquare
            icon="chart-box-outline"
            label={t('mobile.inv2.wor.title')}
            onPress={() => router.navigate('/manage/inventory/write-offs/report')}
          />
          <HeaderSquare
            icon="microsoft-excel"
            label={t('export.label')}
            onPress={() =>
              shareExcel(writeoffsExportPath(filter), 'anbar-silinmeleri').catch(() => tell(t('export.failed')))
            }
          />
        </>
      )}
      head={(filter) =>
        totals.of === JSON.stringify(filter) &&
        totals.cost !== null && (
          <Text style={kit.strong}>
            {unbroken(t('mobile.inv2.wor.list_total', { count: totals.count, cost: money(totals.cost) }))}
          </Text>
        )
      }
      fields={({ category_id }, set) => (
        <SelectField
          title={t('mobile.inv2.wo.purpose')}
          captioned
          options={[
            { id: null, label: t('mobile.inv2.filter_all') },
            ...purposes.map(({ id, name }) => ({ id, label: name })),
          ]}
          selectedId={category_id}
          onSelect={(id) => set({ category_id: id })}
        />
      )}
    />
  );
}

function Row({ row }: { row: WriteOffListRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, status, category_name, doc_date, location_name, person_name, total } = row;
  return (
    <ListRow
      icon="delete-sweep-outline"
      tint="red"
      title={`${doc_no} · ${category_name ?? '—'}`}
      subtitle={joined(fmtDate(doc_date), location_name, person_name)}
      badge={{ label: t(`mobile.inv2.wo.status_${status}`), tone: statusTone(status) }}
      value={money(total)}
      onPress={() => router.navigate({ pathname: '/manage/inventory/write-offs/[id]', params: { id } })}
    />
  );
}
