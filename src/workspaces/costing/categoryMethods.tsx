import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { categoryPaths, hasStock } from './categories';
import { COST_METHODS, type CostingCategory, type CostMethod } from './costing';
import { methodText } from './format';
import { MethodPill } from './pieces';

type Props = {
  categories: readonly CostingCategory[];
  /** Whether the user may set the method of goods that are not in stock. */
  maySet: boolean;
  /** Whether the user may write the document that changes the method of those that are. */
  mayChange: boolean;
  onPick: (category: CostingCategory, method: CostMethod | null) => void;
};

/** Which method each category has, and where it comes from. */
export function CategoryMethods({ categories, maySet, mayChange, onPick }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const [open, setOpen] = useState<CostingCategory | null>(null);
  const paths = categoryPaths(categories);
  const press = (category: CostingCategory) =>
    hasStock(category)
      ? router.navigate({ pathname: '/manage/inventory/costing/changes/new', params: { category: category.id } })
      : setOpen(category);
  return (
    <FormSection icon="tag-outline" title={t('mobile.inv2.cost.cat.title')} subtitle={t('mobile.inv2.cost.cat.hint')}>
      {categories.length === 0 && <Text style={kit.muted}>{t('mobile.inv2.cost.cat.empty')}</Text>}
      {categories.map((category, i) => (
        <CategoryRow
          key={category.id}
          category={category}
          path={paths.get(category.id) ?? category.name}
          byDocument={mayChange && hasStock(category)}
          first={i === 0}
          onPress={(hasStock(category) ? mayChange : maySet) ? () => press(category) : undefined}
        />
      ))}
      <PickerSheet
        visible={open !== null}
        title={open?.name ?? ''}
        options={[
          { id: null, label: t('mobile.inv2.cost.cat.inherit') },
          ...COST_METHODS.map((method) => ({ id: method, label: methodText(method, t) })),
        ]}
        selectedId={open?.costing_method ?? null}
        onSelect={(method) => {
          setOpen(null);
          if (open) onPick(open, method as CostMethod | null);
        }}
        onClose={() => setOpen(null)}
      />
    </FormSection>
  );
}

type RowProps = {
  category: CostingCategory;
  path: string;
  byDocument: boolean;
  first: boolean;
  onPress?: () => void;
};

function CategoryRow({ category, path, byDocument, first, onPress }: RowProps) {
  const { t } = useTranslation();
  const { costing_method, source, product_count: products, stock_product_count: stock } = category;
  const origin = costing_method
    ? t('mobile.inv2.cost.cat.own')
    : source
      ? t('mobile.inv2.cost.from_category', { name: source })
      : t('mobile.inv2.cost.from_company');
  return (
    <Tap onPress={onPress} style={[s.row, !first && kit.divided]}>
      <View style={s.texts}>
        <Text style={kit.title} numberOfLines={2}>
          {path}
        </Text>
        <View style={s.method}>
          <MethodPill m={category.effective_method} />
          <Text style={[kit.muted, kit.fill]} numberOfLines={1}>
            {origin}
          </Text>
        </View>
        <Text style={kit.muted}>
          {joined(
            t('mobile.inv2.cost.cat.counts', { products, stock }),
            byDocument && t('mobile.inv2.cost.cat.change_doc'),
          )}
        </Text>
      </View>
      {onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingTop: 10 },
  texts: { flex: 1, gap: 3 },
  method: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
