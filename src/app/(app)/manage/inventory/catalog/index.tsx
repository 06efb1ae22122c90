import { useRouter } from 'expo-router';
import { useDeferredValue, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { PRODUCT_FILES } from '@/core/catalog';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorText } from '@/ui/errors';
import { GoodsSearchBox } from '@/ui/form';
import { FooterButton } from '@/ui/formScreen';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { Icon } from '@/ui/icon';
import { ImportSheet } from '@/ui/importSheet';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { PageState } from '@/ui/pageState';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { toggledSet } from '@/ui/toggled';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { FILTERS, type Filter, loadCatalog, SORTS, type Sort, shownProducts } from '@/workspaces/catalog/catalogRows';
import { LabelPrintSheet } from '@/workspaces/catalog/label/printSheet';
import { type MoreEntry, MoreSheet } from '@/workspaces/catalog/moreSheet';
import { ProductRow } from '@/workspaces/catalog/productRow';

type Sheet = 'more' | 'sort' | 'filter' | 'import' | 'print';

export default function CatalogList() {
  const { t } = useTranslation();
  const router = useRouter();
  const { q = '' } = useParams<{ q?: string }>();
  const claims = useAuthStore((session) => session.claims);
  const edits = claims !== null && claims.role !== 'cashier';
  const { data, error: loadError, refreshing, reload } = useFresh(loadCatalog, { errorText });
  const [query, setQuery] = useState(q);
  const [sort, setSort] = useState<Sort>('name_asc');
  const [filter, setFilter] = useState<Filter>('all');
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const [picking, setPicking] = useState(false);
  const [picked, setPicked] = useState<ReadonlySet<string>>(new Set());
  const [fileError, setFileError] = useState<{ text: string; of: unknown } | null>(null);
  // a failed download is told until the list has loaded again
  const error = fileError && fileError.of === data ? fileError.text : loadError;
  useEffect(() => setQuery(q), [q]);

  const shownQuery = useDeferredValue(query); // what is typed shows first
  const shown = data && shownProducts(data, shownQuery, filter, sort);

  useHeader({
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

  const share = (path: string, name: string) =>
    shareExcel(path, name).catch(() => setFileError({ text: t('export.failed'), of: data }));
  const more: MoreEntry[] = [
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

  const all = shown !== null && shown.length > 0 && picked.size === shown.length;
  const toggle = (id: string) => setPicked(toggledSet(picked, id));
  const close = () => setSheet(null);
  return (
    <View style={kit.page}>
      {!shown && !error ? (
        <PageState />
      ) : (
        <ListFrame
          key={`${filter} ${sort}`} // another order starts at its top
          items={shown}
          keyOf={(p) => p.id}
          row={(p) => (
            <ProductRow
              product={p}
              category={data?.categoryOf(p)}
              status={data?.stock.get(p.id)}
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
              <GoodsSearchBox
                inset
                placeholder={t('mobile.mgmt.catalog_search')}
                value={query}
                onChangeText={setQuery}
              />
              {picking && (
                <View style={kit.row}>
                  <Text style={[kit.muted, kit.fill]}>{t('mobile.inv2.cat.pick_hint', { count: picked.size })}</Text>
                  <Tap
                    key={String(all)}
                    role="link"
                    onPress={() => setPicked(new Set(all ? [] : shown?.map((p) => p.id)))}
                  >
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
      )}
      {picking && (
        <FooterButton
          label={t('mobile.inv2.cat.print_n', { count: picked.size })}
          disabled={picked.size === 0}
          onPress={() => setSheet('print')}
        />
      )}
      <MoreSheet visible={sheet === 'more'} entries={more} onClose={close} />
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
