import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchCategories } from '@/core/catalog';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { inAzOrder } from '@/ui/azOrder';
import { tell } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { FilterField, FilterSheet } from '@/ui/filterSheet';
import { ChoiceChips, GoodsSearchBox, ToggleRow } from '@/ui/form';
import { joined, serverQty, uom } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ImportSheet } from '@/ui/importSheet';
import { ListFrame } from '@/ui/listFrame';
import { SelectField } from '@/ui/picker';
import { PlaceField, usePlaces } from '@/ui/placeField';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { type MoreEntry, MoreSheet } from '@/workspaces/catalog/moreSheet';
import type { StockRow } from '@/workspaces/catalog/stock';
import {
  fetchInventorySummary,
  fetchStockPage,
  type InventorySummary,
  STOCK_FILES,
  type StockFilter,
} from '@/workspaces/inventory/stock';

const PRESETS = ['all', 'in_stock', 'low_stock', 'out_of_stock'] as const;
type Preset = (typeof PRESETS)[number];
type Sheet = 'filter' | 'more' | 'import';

const ALL = {
  location_id: null as string | null,
  preset: 'all' as Preset,
  category_id: null as string | null,
  negative_only: false,
  low_stock_only: false,
};
type Filter = typeof ALL;

export default function StockScreen() {
  const { status } = useParams<{ status?: string }>();
  return <StockList key={status} preset={PRESETS.find((one) => one === status) ?? 'all'} />;
}

/** What lies where, product by product. */
function StockList({ preset }: { preset: Preset }) {
  const { t } = useTranslation();
  const router = useRouter();
  const adjusts = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  const [q, setQ] = useState('');
  const [filter, setFilter] = useState<Filter>({ ...ALL, preset });
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const set = (change: Partial<Filter>) => setFilter((now) => ({ ...now, ...change }));

  const { preset: chosen, ...rest } = filter;
  const wanted: StockFilter = { q: q.trim(), ...rest, stock_status: chosen === 'all' ? null : chosen };
  const asked = useDebounced(JSON.stringify(wanted), 300);
  const list = usePaged((offset) => fetchStockPage(JSON.parse(asked), offset), asked, { focus: false });
  const { data: summary } = useFresh(fetchInventorySummary);

  const isFiltered = JSON.stringify(filter) !== JSON.stringify(ALL);
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="filter-outline"
          label={t('mobile.mgmt.filters')}
          dot={isFiltered}
          onPress={() => setSheet('filter')}
        />
        <HeaderSquare icon="dots-horizontal" label={t('mobile.inv2.cat.more')} onPress={() => setSheet('more')} />
      </HeaderActions>
    ),
  });

  const openExpiry = () => router.navigate('/manage/inventory/expiry');
  const more: MoreEntry[] = [
    {
      id: 'export',
      label: t('export.label'),
      icon: 'microsoft-excel',
      tint: 'green',
      run: () => shareExcel(STOCK_FILES.export(q), 'stock').catch(() => tell(t('export.failed'))),
    },
    {
      id: 'import',
      label: t('import.title'),
      icon: 'upload',
      tint: 'blue',
      hidden: !adjusts,
      run: () => setTimeout(() => setSheet('import'), 350), // when this sheet has slid away
    },
    {
      id: 'expiry',
      label: t('mobile.inv2.exp.title'),
      icon: 'calendar-alert',
      tint: 'orange',
      run: openExpiry,
    },
  ];
  const close = () => setSheet(null);
  return (
    <View style={kit.page}>
      <ListFrame
        items={list.items}
        keyOf={(row) => `${row.product_id}-${row.location_id}`}
        row={(row) => <Row row={row} />}
        head={
          <>
            {summary && <KeyFigures summary={summary} filter={filter} set={set} onExpiring={openExpiry} />}
            <GoodsSearchBox inset placeholder={t('mobile.mgmt.catalog_search')} value={q} onChangeText={setQ} />
            {list.items && <Text style={kit.muted}>{t('mobile.inv2.stk.count', { count: list.total })}</Text>}
          </>
        }
        error={list.error}
        errorAbove
        empty={t('mobile.mgmt.empty_stock')}
        refreshing={list.refreshing}
        onRefresh={() => list.reload(true)}
        onEnd={list.loadMore}
        more={list.loadingMore}
      />
      <FilterSheet visible={sheet === 'filter'} onClose={close} onClear={() => setFilter(ALL)}>
        <Filters filter={filter} set={set} />
      </FilterSheet>
      <MoreSheet visible={sheet === 'more'} entries={more} onClose={close} />
      <ImportSheet
        visible={sheet === 'import'}
        onClose={close}
        importPath={STOCK_FILES.import}
        templatePath={STOCK_FILES.template}
        onImported={() => list.reload()}
      />
    </View>
  );
}

type FilterProps = { filter: Filter; set: (change: Partial<Filter>) => void };
type KeyFiguresProps = FilterProps & { summary: InventorySummary; onExpiring: () => void };

/** What needs somebody's eye; a tap shows just that. */
function KeyFigures({ summary, filter, set, onExpiring }: KeyFiguresProps) {
  const { t } = useTranslation();
  const toggle = (preset: Preset) => set({ preset: filter.preset === preset ? 'all' : preset });
  const figure = (label: string, n: number, on: boolean, onPress: () => void) => (
    <Figure label={label} value={String(n)} color={n > 0 ? colors.warning : undefined} on={on} onPress={onPress} />
  );
  return (
    <Figures across={2}>
      {figure(t('mobile.inventory.kpi_low_stock'), summary.low_stock_items, filter.preset === 'low_stock', () =>
        toggle('low_stock'),
      )}
      {figure(
        t('mobile.inventory.kpi_out_of_stock'),
        summary.out_of_stock_items,
        filter.preset === 'out_of_stock',
        () => toggle('out_of_stock'),
      )}
      {figure(t('mobile.inv2.stk.negative'), summary.negative_stock_items, filter.negative_only, () =>
        set({ negative_only: !filter.negative_only }),
      )}
      {figure(t('mobile.inv2.stk.expiring'), summary.expiring_items ?? 0, false, onExpiring)}
    </Figures>
  );
}

function Filters({ filter, set }: FilterProps) {
  const { t } = useTranslation();
  const places = usePlaces();
  const { data: categories } = useFresh(fetchCategories, { focus: false });
  return (
    <>
      <FilterField label={t('inventory.filter_location')}>
        <PlaceField
          title={t('inventory.filter_location')}
          places={places}
          all={t('inventory.filter_all')}
          value={filter.location_id}
          onChange={(location_id) => set({ location_id })}
        />
      </FilterField>
      <FilterField label={t('inventory.filter_stock_status')}>
        <ChoiceChips
          options={PRESETS}
          selected={filter.preset}
          onSelect={(preset) => set({ preset })}
          labelOf={(one) => (one === 'all' ? t('inventory.filter_all') : t(`inventory.status_${one}`))}
        />
      </FilterField>
      <FilterField label={t('inventory.filter_category')}>
        <SelectField
          title={t('inventory.filter_category')}
          options={[
            { id: null, label: t('inventory.filter_all') },
            ...inAzOrder(categories ?? [], ({ name }) => name).map(({ id, name }) => ({ id, label: name })),
          ]}
          selectedId={filter.category_id}
          onSelect={(category_id) => set({ category_id })}
        />
      </FilterField>
      <ToggleRow
        title={t('inventory.filter_negative_only')}
        value={filter.negative_only}
        onChange={(negative_only) => set({ negative_only })}
      />
      <ToggleRow
        title={t('inventory.filter_low_stock_only')}
        value={filter.low_stock_only}
        onChange={(low_stock_only) => set({ low_stock_only })}
      />
    </>
  );
}

function Row({ row }: { row: StockRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const gone = Number(row.qty_on_hand) <= 0;
  const unit = uom(row.unit);
  const coming =
    Number(row.pending_receipt) > 0 && t('mobile.inv2.sd.pending', { qty: serverQty(row.pending_receipt), unit });
  return (
    <ListRow
      icon="cube-outline"
      tint={gone ? 'red' : 'purple'}
      title={row.product_name}
      lines={3} // its end tells the sizes apart
      subtitle={joined(row.location_name, row.storage_location, coming)}
      value={`${serverQty(row.qty_on_hand)} ${unit}`}
      valueColor={gone ? colors.danger : undefined}
      onPress={() => router.navigate({ pathname: '/manage/inventory/product/[id]', params: { id: row.product_id } })}
    />
  );
}
