import { useLocalSearchParams, useNavigation, useRouter } from 'expo-router';
import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchCategories, fetchProducts, PRODUCT_FILES, type Product } from '@/core/catalog';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { Icon } from '@/ui/icon';
import { ImportSheet } from '@/ui/importSheet';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { PageState } from '@/ui/pageState';
import { type PickerOption, PickerSheet } from '@/ui/picker';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import {
  type CatalogData,
  FILTERS,
  type Filter,
  productSearcher,
  SORTS,
  type Sort,
  sorted,
} from '@/workspaces/catalog/catalogRows';
import { categoryVisual } from '@/workspaces/catalog/categoryVisual';
import { LabelPrintSheet } from '@/workspaces/catalog/labels/printSheet';
import { fetchStockStatus, type StockStatus } from '@/workspaces/inventory/stock';

async function load(): Promise<CatalogData> {
  const [products, categories, stock] = await Promise.all([
    fetchProducts(),
    fetchCategories().catch(() => []),
    fetchStockStatus().catch(() => new Map<string, StockStatus>()),
  ]);
  return { products, categories: new Map(categories.map((one) => [one.id, one])), stock };
}

const STOCK: Record<StockStatus, { fg: string; bg: string }> = {
  in: { fg: '#1F9D55', bg: '#E6F5EB' },
  low: { fg: '#E07B00', bg: '#FFF1DE' },
  out: { fg: '#DC2626', bg: '#FDECEC' },
};

function StockChip({ status }: { status: StockStatus }) {
  const { t } = useTranslation();
  const { fg, bg } = STOCK[status];
  return (
    <View style={[s.chip, { backgroundColor: bg }]}>
      {status === 'low' ? (
        <Icon name="alert-outline" size={13} color={fg} />
      ) : (
        <View style={[s.dot, { backgroundColor: fg }]} />
      )}
      <Text style={[s.chipText, { color: fg }]}>{t(`mobile.mgmt.stock_${status}`)}</Text>
    </View>
  );
}

type RowProps = {
  product: Product;
  category?: string;
  status?: StockStatus;
  /** Undefined outside picking. */
  picked?: boolean;
  onPress: () => void;
};

function ProductRow({ product, category, status, picked, onPress }: RowProps) {
  return (
    <Tap onPress={onPress} role={picked === undefined ? 'button' : 'checkbox'} on={picked} style={s.row}>
      {picked !== undefined && (
        <Icon
          name={picked ? 'checkbox-marked' : 'checkbox-blank-outline'}
          size={24}
          color={picked ? colors.primary : colors.textMuted}
        />
      )}
      <View style={s.middle}>
        <Text style={kit.strong} numberOfLines={ONE_LINE}>
          {product.name_az}
        </Text>
        {product.barcode && (
          <Text style={kit.muted} numberOfLines={1}>
            {product.barcode}
          </Text>
        )}
        {(category || status) && (
          <View style={s.chips}>
            {category && (
              <View style={[s.chip, s.category]}>
                <Icon name={categoryVisual(category).icon} size={14} color={colors.primary} />
                <Text style={[s.chipText, s.shrink]} numberOfLines={1}>
                  {category}
                </Text>
              </View>
            )}
            {status && <StockChip status={status} />}
          </View>
        )}
      </View>
      <Text style={kit.amount}>{money(product.sale_price)}</Text>
      {picked === undefined && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </Tap>
  );
}

type Sheet = 'more' | 'sort' | 'filter' | 'import' | 'print';

export default function CatalogList() {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useNavigation();
  const { q = '' } = useLocalSearchParams<{ q?: string }>();
  const claims = useAuthStore((session) => session.claims);
  const edits = claims !== null && claims.role !== 'cashier';
  const { data, error: loadError, refreshing, reload } = useFresh(load, { errorText });
  const [query, setQuery] = useState(q);
  const [sort, setSort] = useState<Sort>('name_asc');
  const [filter, setFilter] = useState<Filter>('all');
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const [picking, setPicking] = useState(false);
  const [picked, setPicked] = useState<ReadonlySet<string>>(new Set());
  const [fileError, setFileError] = useState<{ text: string; of: unknown } | null>(null);
  // a failed download is told until the list has loaded again
  const error = loadError ?? (fileError?.of === data ? (fileError?.text ?? null) : null);
  useEffect(() => setQuery(q), [q]);

  const ordered = useMemo(() => data && { ...data, products: sorted(data.products, sort) }, [data, sort]);
  const find = useMemo(() => ordered && productSearcher(ordered), [ordered]);
  const shown = useMemo(
    () => find?.(query).filter((p) => filter === 'all' || ordered?.stock.get(p.id) === filter) ?? null,
    [find, query, filter, ordered],
  );

  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => (
        <HeaderActions>
          <HeaderSquare
            icon="line-scan"
            label={t('mobile.inventory.scan_short')}
            onPress={() => router.navigate('/manage/inventory/catalog/scan')}
          />
          <HeaderSquare
            icon="filter-outline"
            label={t('mobile.mgmt.filters')}
            dot={filter !== 'all'}
            onPress={() => setSheet('filter')}
          />
          <HeaderSquare icon="dots-horizontal" label={t('mobile.inv2.cat.more')} onPress={() => setSheet('more')} />
        </HeaderActions>
      ),
    });
  }, [navigation, router, t, filter]);

  const share = (path: string, name: string) =>
    shareExcel(path, name).catch(() => setFileError({ text: t('export.failed'), of: data }));
  const more: (PickerOption & { run: () => unknown; hidden?: boolean })[] = [
    {
      id: 'export',
      label: t('export.label'),
      icon: 'microsoft-excel',
      tint: 'green',
      run: () => share(PRODUCT_FILES.export(query), 'products'),
    },
    {
      id: 'plu',
      label: t('mobile.inv2.cat.export_plu'),
      icon: 'scale',
      tint: 'green',
      hidden: !hasPerm(claims, 'scale.export'),
      run: () => share(PRODUCT_FILES.pluExport, 'plu-export'),
    },
    {
      id: 'import',
      label: t('import.title'),
      icon: 'upload',
      tint: 'blue',
      hidden: !edits,
      run: () => setTimeout(() => setSheet('import'), 350), // when this sheet has slid away
    },
    {
      id: 'quick',
      label: t('mobile.inv2.qe.title'),
      icon: 'lightning-bolt-outline',
      tint: 'orange',
      hidden: !edits,
      run: () => router.navigate('/manage/inventory/catalog/quick-entry'),
    },
    {
      id: 'labels',
      label: t('mobile.inv2.cat.print_labels'),
      icon: 'printer-outline',
      tint: 'purple',
      run: () => {
        setPicked(new Set());
        setPicking(true);
      },
    },
    {
      id: 'templates',
      label: t('mobile.inv2.cat.label_templates'),
      icon: 'label-outline',
      tint: 'purple',
      run: () => router.navigate('/manage/inventory/labels'),
    },
  ];

  if (!shown && !error) return <PageState />;
  const all = shown !== null && shown.length > 0 && picked.size === shown.length;
  const toggle = (id: string) => {
    const next = new Set(picked);
    if (!next.delete(id)) next.add(id);
    setPicked(next);
  };
  const close = () => setSheet(null);
  return (
    <View style={kit.page}>
      <ListFrame
        items={shown}
        keyOf={(p) => p.id}
        row={(p) => (
          <ProductRow
            product={p}
            category={ordered?.categories.get(p.category_id ?? '')?.name}
            status={ordered?.stock.get(p.id)}
            picked={picking ? picked.has(p.id) : undefined}
            onPress={() =>
              picking
                ? toggle(p.id)
                : router.navigate({ pathname: '/manage/inventory/catalog/[id]', params: { id: p.id } })
            }
          />
        )}
        error={error}
        errorAbove={shown !== null}
        empty={t('mobile.inventory.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            {edits && <AddButton label={t('mobile.products.new_title')} to="/manage/inventory/catalog/new" />}
            <SearchBox inset placeholder={t('mobile.mgmt.catalog_search')} value={query} onChangeText={setQuery} />
            {picking && (
              <View style={kit.row}>
                <Text style={[kit.muted, kit.fill]}>{t('mobile.inv2.cat.pick_hint', { count: picked.size })}</Text>
                <Tap role="link" onPress={() => setPicked(new Set(all ? [] : shown?.map((p) => p.id)))}>
                  <Text style={kit.link}>{t(all ? 'mobile.inv2.cat.pick_none' : 'mobile.inv2.cat.pick_all')}</Text>
                </Tap>
                <Tap name={t('mobile.ui.close')} onPress={() => setPicking(false)}>
                  <Icon name="close" size={22} color={colors.textMuted} />
                </Tap>
              </View>
            )}
            <View style={kit.row}>
              <Text style={[kit.muted, kit.fill]}>
                {t('mobile.mgmt.products_count', { count: shown?.length ?? 0 })}
              </Text>
              <Tap role="link" onPress={() => setSheet('sort')}>
                <Text style={kit.link}>{t('mobile.mgmt.sort_label', { name: t(`mobile.mgmt.sort_${sort}`) })}</Text>
              </Tap>
            </View>
          </>
        }
      />
      {picking && (
        <FooterButton
          label={t('mobile.inv2.cat.print_n', { count: picked.size })}
          disabled={picked.size === 0}
          onPress={() => setSheet('print')}
        />
      )}
      <PickerSheet
        visible={sheet === 'more'}
        title={t('mobile.inv2.cat.more')}
        options={more.filter((entry) => !entry.hidden)}
        onClose={close}
        onSelect={(id) => {
          close();
          more.find((entry) => entry.id === id)?.run();
        }}
      />
      <PickerSheet
        visible={sheet === 'sort'}
        title={t('mobile.mgmt.sort_title')}
        options={SORTS.map((id) => ({ id, label: t(`mobile.mgmt.sort_${id}`) }))}
        selectedId={sort}
        onClose={close}
        onSelect={(id) => {
          setSort(id as Sort);
          close();
        }}
      />
      <PickerSheet
        visible={sheet === 'filter'}
        title={t('mobile.mgmt.filter_title')}
        options={FILTERS.map((id) => ({ id, label: t(`mobile.mgmt.filter_${id}`) }))}
        selectedId={filter}
        onClose={close}
        onSelect={(id) => {
          setFilter(id as Filter);
          close();
        }}
      />
      <ImportSheet
        visible={sheet === 'import'}
        onClose={close}
        importPath={PRODUCT_FILES.import}
        updatePath={PRODUCT_FILES.importUpdate}
        templatePath={PRODUCT_FILES.template}
        onImported={() => reload()}
      />
      {sheet === 'print' && <LabelPrintSheet productIds={[...picked]} onClose={close} />}
    </View>
  );
}

const s = StyleSheet.create({
  row: { ...kit.card, ...kit.row, padding: 12 },
  middle: { flex: 1, gap: 3 },
  chips: { ...kit.wrap, gap: 6, marginTop: 3 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
  },
  category: { maxWidth: 180, backgroundColor: colors.chip },
  chipText: { ...fonts.bodyMedium, fontSize: 12.5, color: colors.text },
  shrink: { flexShrink: 1 },
  dot: { width: 7, height: 7, borderRadius: 4 },
});
