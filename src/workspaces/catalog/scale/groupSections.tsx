import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChosenChip } from '@/ui/chipSet';
import { Field, FormSection, SearchBox } from '@/ui/form';
import { Square } from '@/ui/square';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { toggled } from '@/ui/toggled';
import { useSearcher } from '@/ui/useSearcher';
import type { PluItem } from '../scales';
import { chosenFirst, withDepartment } from './drafts';

type DepartmentsProps = { departments: string[]; onChange: (departments: string[]) => void };

/** All products of these departments go to the scales of the group. */
export function DepartmentSection({ departments, onChange }: DepartmentsProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const addDepartment = () => {
    const more = withDepartment(departments, typed);
    if (!more) return;
    onChange(more);
    setTyped('');
  };
  return (
    <FormSection
      icon="shape-outline"
      title={t('mobile.inv2.sc.departments')}
      subtitle={t('mobile.inv2.sc.departments_hint')}
    >
      <View style={s.line}>
        <View style={kit.fill}>
          <Field
            accessibilityLabel={t('mobile.inv2.sc.departments')}
            placeholder={t('mobile.inv2.sc.dept_placeholder')}
            maxLength={40}
            returnKeyType="done"
            submitBehavior="submit"
            onSubmitEditing={addDepartment}
            value={typed}
            onChangeText={setTyped}
          />
        </View>
        <Square icon="plus" name={t('mobile.inv2.add')} onPress={addDepartment} />
      </View>
      {departments.length > 0 && (
        <View style={kit.wrap}>
          {departments.map((name) => (
            <ChosenChip
              key={name}
              label={name}
              name={t('mobile.inv2.sc.remove_x', { name })}
              onRemove={() => onChange(departments.filter((one) => one !== name))}
            />
          ))}
        </View>
      )}
    </FormSection>
  );
}

const SEARCH_OVER = 8;
const SHOWN = 60;

type ProductsProps = { offered: readonly PluItem[]; chosen: string[]; onChange: (ids: string[]) => void };

/** Products that go to the scales of the group whatever their department is. */
export function ProductSection({ offered, chosen, onChange }: ProductsProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const find = useSearcher(offered, (item) => [item.name_az, item.plu_code]);
  const rows = query.trim() ? find(query) : chosenFirst(offered, chosen);
  const toggle = (id: string) => onChange(toggled(chosen, id));
  return (
    <FormSection
      icon="barcode"
      title={`${t('mobile.inv2.sc.products')} (${chosen.length})`}
      subtitle={t('mobile.inv2.sc.products_hint')}
    >
      {offered.length === 0 && <Text style={kit.muted}>{t('mobile.inv2.sc.no_scale_products')}</Text>}
      {offered.length > SEARCH_OVER && (
        <SearchBox placeholder={t('mobile.inv2.sc.product_search')} value={query} onChangeText={setQuery} />
      )}
      <View>
        {rows.slice(0, SHOWN).map((item) => (
          <ProductRow
            key={item.product_id}
            code={item.plu_code}
            name={item.name_az}
            on={chosen.includes(item.product_id)}
            onPress={() => toggle(item.product_id)}
          />
        ))}
      </View>
      {rows.length > SHOWN && (
        <Text style={kit.muted}>{t('mobile.inv2.sc.more_search', { count: rows.length - SHOWN })}</Text>
      )}
    </FormSection>
  );
}

type RowProps = { code: string | null; name: string; on: boolean; onPress: () => void };

const ProductRow = ({ code, name, on, onPress }: RowProps) => (
  <Tap role="checkbox" on={on} onPress={onPress} style={s.product}>
    <TickBox on={on} />
    <Text style={[kit.text, kit.fill]} numberOfLines={ONE_LINE}>
      <Text style={kit.strong}>{code}</Text>
      {`  ${name}`}
    </Text>
  </Tap>
);

const s = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  product: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
});
