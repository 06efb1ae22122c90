import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchBrands, fetchSupplierOptions } from '@/core/catalog';
import { FilterField, FilterSheet } from '@/ui/filterSheet';
import { ChoiceChips, SearchBox } from '@/ui/form';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { SelectField } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useSearcher } from '@/ui/useSearcher';
import { type Brand, type BrandFilter, noFilter, passes } from '@/workspaces/catalog/brands';

export default function BrandsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(() => fetchBrands<Brand>());
  const { data: suppliers } = useFresh(fetchSupplierOptions, { focus: false });
  const [filter, setFilter] = useState<BrandFilter>(noFilter);
  const [query, setQuery] = useState('');
  const [open, setOpen] = useState(false);
  const set = (change: Partial<BrandFilter>) => {
    setFilter({ ...filter, ...change });
    setQuery('');
    reload();
  };
  const { country, parent, supplier, online } = filter;
  const filtered = Boolean(country || parent || supplier) || online !== 'any';
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="filter-outline"
          label={t('mobile.mgmt.filters')}
          dot={filtered}
          onPress={() => setOpen(true)}
        />
      </HeaderActions>
    ),
  });

  const find = useSearcher(data, (one) => [one.name, one.code, one.description]);
  const shown = data && find(query).filter((one) => passes(one, filter));
  const all = { id: null, label: t('common.status_all') };
  const countries = [...new Set((data ?? []).flatMap((one) => one.country_of_origin || []))].sort();
  const named = (rows: { id: string; name: string }[] | null) => [
    all,
    ...(rows ?? []).map(({ id, name }) => ({ id, label: name })),
  ];
  return (
    <>
      <ListFrame
        items={shown}
        keyOf={(one) => one.id}
        row={(one) => (
          <ListRow
            icon="certificate-outline"
            tint="orange"
            title={one.name}
            subtitle={[one.code, one.country_of_origin].filter(Boolean).join(' · ')}
            badge={one.status === 'active' ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
            onPress={() => router.navigate({ pathname: '/manage/inventory/brands/[id]', params: { id: one.id } })}
          />
        )}
        error={error}
        errorAbove={shown !== null && shown.length > 0}
        empty={t('mobile.inv2.brands.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            <AddButton label={t('mobile.inv2.brands.new_title')} to="/manage/inventory/brands/new" />
            <ChoiceChips
              options={['all', 'active', 'inactive'] as const}
              selected={filter.status}
              onSelect={(status) => set({ status })}
              labelOf={(status) => t(`mobile.inv2.filter_${status}`)}
            />
            <SearchBox inset placeholder={t('mobile.inv2.brands.search')} value={query} onChangeText={setQuery} />
          </>
        }
      />
      <FilterSheet
        visible={open}
        onClose={() => setOpen(false)}
        onClear={() => set({ ...noFilter, status: filter.status })}
      >
        <FilterField label={t('brands.col_country')}>
          <SelectField
            title={t('brands.col_country')}
            options={[all, ...countries.map((id) => ({ id, label: id }))]}
            selectedId={country}
            onSelect={(id) => set({ country: id })}
          />
        </FilterField>
        <FilterField label={t('brands.col_parent')}>
          <SelectField
            title={t('brands.col_parent')}
            options={named(data)}
            selectedId={parent}
            onSelect={(id) => set({ parent: id })}
          />
        </FilterField>
        <FilterField label={t('brands.col_supplier')}>
          <SelectField
            title={t('brands.col_supplier')}
            options={named(suppliers)}
            selectedId={supplier}
            onSelect={(id) => set({ supplier: id })}
          />
        </FilterField>
        <FilterField label={t('brands.col_ecommerce')}>
          <ChoiceChips
            options={['any', 'yes', 'no'] as const}
            selected={online}
            onSelect={(one) => set({ online: one })}
            labelOf={(one) => t(one === 'any' ? 'common.filter_yes_no_any' : `common.${one}`)}
          />
        </FilterField>
      </FilterSheet>
    </>
  );
}
