import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DataList } from '@/ui/dataList';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { FilterSheet } from '@/ui/filterSheet';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { SelectField } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { fetchAllExpenseCategories } from '@/workspaces/finance/expenseCategories';
import { PlaceField, usePlaces } from '@/workspaces/inventory/placeField';
import {
  fetchWoPlaces,
  fetchWriteoffList,
  type WriteOffFilter,
  type WriteOffListRow,
  writeoffsExportPath,
} from '@/workspaces/inventory/writeoffs';

const STATUSES = ['all', 'draft', 'posted', 'cancelled'] as const;

const ALL = { date_from: '', date_to: '', location_id: null as string | null, category_id: null as string | null };

export default function WriteoffsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const may = useAuthStore((session) => hasPerm(session.claims, 'inventory.writeoff.create'));
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const [filter, setFilter] = useState(ALL);
  const [open, setOpen] = useState(false);
  const set = (change: Partial<typeof ALL>) => setFilter((now) => ({ ...now, ...change }));
  const places = usePlaces(fetchWoPlaces);
  const purposes = useFresh(fetchAllExpenseCategories, { focus: false }).data ?? [];

  const wanted: WriteOffFilter = { ...filter, status: status === 'all' ? null : status };
  const question = JSON.stringify(wanted);
  const [totals, setTotals] = useState({ question: '', count: 0, cost: null as Amount | null });
  const load = async () => {
    const { items, total_count, total_cost } = await fetchWriteoffList(wanted);
    setTotals({ question, count: total_count ?? items.length, cost: total_cost ?? null });
    return items;
  };

  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="filter-outline"
          label={t('mobile.mgmt.filters')}
          dot={Object.values(filter).some(Boolean)}
          onPress={() => setOpen(true)}
        />
        <HeaderSquare
          icon="chart-box-outline"
          label={t('mobile.inv2.wor.title')}
          onPress={() => router.navigate('/manage/inventory/write-offs/report')}
        />
        <HeaderSquare
          icon="microsoft-excel"
          label={t('export.label')}
          onPress={() =>
            shareExcel(writeoffsExportPath(wanted), 'anbar-silinmeleri').catch(() => tell(t('export.failed')))
          }
        />
      </HeaderActions>
    ),
  });

  return (
    <View style={kit.page}>
      <DataList
        key={question}
        load={load}
        keyExtractor={({ id }) => id}
        renderItem={(row) => <Row row={row} />}
        emptyText={t('mobile.inv2.wo.empty')}
        searchText={(row) =>
          [row.doc_no, row.category_name, row.location_name, row.person_name, row.note]
            .map((one) => one ?? '')
            .join(' ')
        }
        add={may ? { label: t('mobile.inv2.wo.new'), to: '/manage/inventory/write-offs/new' } : null}
        header={
          <>
            <ChipSet
              options={STATUSES}
              value={status}
              onChange={setStatus}
              labelOf={(one) => t(one === 'all' ? 'mobile.inv2.filter_all' : `mobile.inv2.wo.status_${one}`)}
              look="tint"
              tabs
            />
            {totals.question === question && totals.cost !== null && (
              <Text style={kit.strong}>
                {unbroken(t('mobile.inv2.wor.list_total', { count: totals.count, cost: money(totals.cost) }))}
              </Text>
            )}
          </>
        }
      />
      <FilterSheet visible={open} onClose={() => setOpen(false)} onClear={() => setFilter(ALL)}>
        <DateField
          clearable
          label={t('mobile.inv2.f.from')}
          value={filter.date_from}
          onChange={(date_from) => set({ date_from })}
        />
        <DateField
          clearable
          label={t('mobile.inv2.f.to')}
          value={filter.date_to}
          onChange={(date_to) => set({ date_to })}
        />
        <PlaceField
          title={t('mobile.inv2.wo.warehouse')}
          captioned
          places={places}
          all={t('mobile.inv2.filter_all')}
          value={filter.location_id}
          onChange={(location_id) => set({ location_id })}
        />
        <SelectField
          title={t('mobile.inv2.wo.purpose')}
          captioned
          options={[
            { id: null, label: t('mobile.inv2.filter_all') },
            ...purposes.map(({ id, name }) => ({ id, label: name })),
          ]}
          selectedId={filter.category_id}
          onSelect={(category_id) => set({ category_id })}
        />
      </FilterSheet>
    </View>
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
