import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { searchProducts } from '@/core/catalog';
import { fetchLocations } from '@/core/company/places';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { FieldBox } from '@/ui/fieldBox';
import { Across, Field } from '@/ui/form';
import { InnerRow } from '@/ui/innerRow';
import type { Dimension, PeriodFilter } from '@/ui/periodFilter';
import { type PickerOption, SelectField } from '@/ui/picker';
import { SearchSheet } from '@/ui/searchSheet';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { CustomerStorePicker } from '@/workspaces/customers/customerStorePicker';
import { fetchAssignExpeditors } from '@/workspaces/customers/customers';
import { DIMENSION_TEXT, PRESETS, preset, rangeFault } from './filter';

type Props = {
  visible: boolean;
  value: PeriodFilter;
  locked: readonly Dimension[];
  onClose: () => void;
  onApply: (filter: PeriodFilter) => void;
};

export function FilterSheet({ visible, onClose, ...content }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} title={t('mobile.mgr.filters')} onClose={onClose}>
      <Filters {...content} />
    </BottomSheet>
  );
}

const expeditorOptions = async (): Promise<PickerOption[]> =>
  (await fetchAssignExpeditors()).map(({ id, name, phone }) => ({ id, label: name || phone || '—' }));
const warehouseOptions = async (): Promise<PickerOption[]> =>
  (await fetchLocations())
    .filter((place) => place.active && !place.is_damaged_bucket)
    .map(({ id, name }) => ({ id, label: name }));

function Filters({ value, locked, onApply }: Pick<Props, 'value' | 'locked' | 'onApply'>) {
  const { t } = useTranslation();
  const [filter, setFilter] = useState(value);
  const [error, setError] = useState<string | null>(null);
  const [searching, setSearching] = useState(false);
  const lists = {
    expeditor: useFresh(expeditorOptions, { focus: false }).data,
    warehouse: useFresh(warehouseOptions, { focus: false }).data,
  };
  const set = (change: Partial<PeriodFilter>) => setFilter((now) => ({ ...now, ...change }));
  const { from, to, customer_id, customer_no, customer_name, store_id, store_name } = filter;

  const apply = () => {
    const fault = rangeFault(filter);
    if (fault) return setError(t(fault));
    onApply({ ...filter, from: from.trim(), to: to.trim() });
  };
  const select = (one: 'expeditor' | 'warehouse') => {
    const options = lists[one];
    if (locked.includes(one) || !options?.length) return null;
    return (
      <SelectField
        captioned
        title={t(DIMENSION_TEXT[one])}
        placeholder={t('mgrdash.all')}
        options={[{ id: null, label: t('mgrdash.all') }, ...options]}
        selectedId={filter[`${one}_id`] ?? null}
        onSelect={(id) =>
          set({
            [`${one}_id`]: id ?? undefined,
            [`${one}_name`]: options.find((option) => id && option.id === id)?.label,
          })
        }
      />
    );
  };
  const pickProduct = (id?: string, name?: string) => {
    setSearching(false);
    set({ product_id: id, product_name: name });
  };
  return (
    <>
      <Text style={kit.heading}>{t('mobile.mgr.period')}</Text>
      <ChipSet
        options={PRESETS}
        value={PRESETS.find((one) => preset(one).from === from && preset(one).to === to)}
        onChange={(one) => set(preset(one))}
        labelOf={(one) => t(`mobile.mgr.${one}`)}
      />
      <Across>
        <Field
          label={t('mgrdash.from')}
          placeholder="2026-10-01"
          keyboardType="phone-pad"
          maxLength={10}
          value={from}
          onChangeText={(text) => set({ from: text })}
        />
        <Field
          label={t('mgrdash.to')}
          placeholder="2026-10-31"
          keyboardType="phone-pad"
          maxLength={10}
          value={to}
          onChangeText={(text) => set({ to: text })}
        />
      </Across>
      <CustomerStorePicker
        hideCustomer={locked.includes('customer')}
        value={{
          customer: customer_id ? { id: customer_id, no: customer_no, name: customer_name || '…' } : null,
          store: store_id ? { id: store_id, name: store_name || '…' } : null,
        }}
        onChange={({ customer, store }) =>
          set({
            customer_id: customer?.id,
            customer_name: customer?.name,
            customer_no: customer?.no ?? undefined,
            store_id: store?.id,
            store_name: store?.name,
          })
        }
      />
      {select('expeditor')}
      {!locked.includes('product') && (
        <FieldBox
          name={t(DIMENSION_TEXT.product)}
          label={t(DIMENSION_TEXT.product)}
          text={filter.product_id && (filter.product_name || '…')}
          placeholder={t('mgrdash.all')}
          onPress={() => setSearching(true)}
          onClear={() => pickProduct()}
          clearName={t('monthend.pick_clear')}
        />
      )}
      {select('warehouse')}
      <SheetFoot>
        {error && <ErrorLine text={error} />}
        <Button size="l" label={t('mobile.mgr.apply')} onPress={apply} />
      </SheetFoot>
      <SearchSheet
        visible={searching}
        title={t(DIMENSION_TEXT.product)}
        search={(text) => searchProducts(text)}
        wait={0}
        keyOf={(product) => product.id}
        row={(product) => (
          <InnerRow
            title={product.name_az || product.id}
            sub={product.barcode ?? undefined}
            onPress={() => pickProduct(product.id, product.name_az || product.id)}
          />
        )}
        onClose={() => setSearching(false)}
      />
    </>
  );
}
