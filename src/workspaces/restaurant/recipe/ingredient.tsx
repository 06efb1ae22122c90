import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across, Field } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useProducts } from '@/workspaces/manufacturing/lists';
import { ProductField } from '@/workspaces/manufacturing/productField';
import type { IngredientForm } from './rules';

type Props = {
  line: IngredientForm;
  first: boolean;
  set: (change: Partial<IngredientForm>) => void;
  /** The last one stays. */
  onRemove?: () => void;
};

/** What goes into a recipe, how much of it, and how much of that is lost. It stands within `ProductChoice`. */
export function Ingredient({ line, first, set, onRemove }: Props) {
  const { t } = useTranslation();
  const products = useProducts().data?.byId;
  const choose = (product_id: string | null) =>
    set({ product_id, sub_recipe_id: null, uom: products?.get(product_id ?? '')?.unit || line.uom });
  return (
    <View style={[s.line, !first && kit.divided, !first && s.next]}>
      <View style={kit.row}>
        <View style={kit.fill}>
          {line.sub_recipe_id ? (
            <Text style={kit.title}>{joined(line.sub_recipe_name || NONE, t('mobile.rest2.rec.sub'))}</Text>
          ) : (
            <ProductField
              title={t('mobile.rest2.rec.ingredient')}
              captioned={false}
              placeholder={t('mobile.rest2.rec.ingredient')}
              value={line.product_id}
              own="…"
              onChange={choose}
            />
          )}
        </View>
        {onRemove && <Bin name={t('mobile.rest2.bo.remove_line')} onPress={onRemove} />}
      </View>
      <Across>
        <QtyField label={t('mobile.rest2.bo.qty')} value={line.qty} onChange={(qty) => set({ qty })} style={s.number} />
        <Field
          label={t('mobile.rest2.bo.uom')}
          value={line.uom}
          onChangeText={(uom) => set({ uom })}
          autoCapitalize="none"
          autoCorrect={false}
        />
        <QtyField
          label={t('mobile.rest2.rec.waste')}
          value={line.waste_pct}
          onChange={(waste_pct) => set({ waste_pct })}
          style={s.number}
        />
      </Across>
    </View>
  );
}

const s = StyleSheet.create({
  line: { gap: 10 },
  next: { paddingTop: 12 },
  number: { textAlign: 'right' },
});
