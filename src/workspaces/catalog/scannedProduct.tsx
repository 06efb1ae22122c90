import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { type Category, saveProduct } from '@/core/catalog';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { Across, Field } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { isNoPrice, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { categoryVisual } from './categoryVisual';
import { Pick } from './product/fields';

const empty = { name_az: '', sale_price: '0', unit: 'pcs', category_id: null as string | null };

type Props = {
  barcode: string;
  categories: readonly Category[];
  onCancel: () => void;
  onSaved: (name: string) => void;
};

const whyNot = (e: unknown) => errorText(e, { none: 'mobile.catalog_scan.couldnt_save' });

/** The few fields of a product that was found on the shelf and not in the catalogue. Each code has a form of its own. */
export function ScannedProduct({ barcode, categories, onCancel, onSaved }: Props) {
  const { t } = useTranslation();
  const record = useForm<never, typeof empty>(null, () => empty, empty, { errorText: whyNot });
  const { form: draft, set, busy, refusal } = record;
  const save = () => {
    const name_az = draft.name_az.trim();
    if (!name_az) return record.refuse(t('mobile.products.required_name'));
    if (isNoPrice(draft.sale_price)) return record.refuse(t('mobile.crm2.bad_number'));
    const fields = {
      name_az,
      barcode: barcode || null,
      category_id: draft.category_id,
      sale_price: numberOf(draft.sale_price),
      vat_rate: 18,
      unit: draft.unit.trim() || 'pcs',
      active: true,
    };
    return record.act(
      'save',
      () => saveProduct(null, fields),
      () => onSaved(name_az),
    );
  };
  return (
    <View style={s.card}>
      <Sending value={record.sending}>
        <Text style={kit.heading}>{t('mobile.catalog_scan.new_product')}</Text>
        <Text style={s.code}>{`${t('mobile.products.barcode')}: ${barcode}`}</Text>
        <Field
          label={t('mobile.products.name')}
          required
          autoFocus
          autoCapitalize="sentences"
          placeholder={t('mobile.catalog_scan.product_name_placeholder')}
          value={draft.name_az}
          onChangeText={(name_az) => set({ name_az })}
        />
        <Across>
          <MoneyField
            label={t('mobile.products.sale_price')}
            required
            isBad={isNoPrice}
            value={draft.sale_price}
            onChange={(sale_price) => set({ sale_price })}
          />
          <Field
            label={t('mobile.products.unit')}
            autoCapitalize="none"
            value={draft.unit}
            onChangeText={(unit) => set({ unit })}
          />
        </Across>
        <Pick
          label={t('mobile.products.category')}
          value={draft.category_id}
          onChange={(category_id) => set({ category_id })}
          options={[
            { id: null, label: t('mobile.products.no_category') },
            ...categories.map(({ id, name }) => ({ id, label: name, ...categoryVisual(name) })),
          ]}
        />
      </Sending>
      {refusal && <ErrorLine text={refusal} />}
      <View style={s.buttons}>
        <Button look="soft" label={t('mobile.ui.cancel')} disabled={busy !== null} onPress={onCancel} />
        <Button label={t('mobile.catalog_scan.save_next')} busy={busy !== null} onPress={save} style={kit.fill} />
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, padding: 14, gap: 12 },
  buttons: { flexDirection: 'row', gap: 10 },
  code: { ...fonts.mono, fontSize: 14, color: colors.textMuted },
});
