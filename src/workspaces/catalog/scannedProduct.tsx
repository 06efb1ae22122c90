import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Category, createProduct } from '@/core/catalog';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Across, Field } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { categoryVisual } from './categoryVisual';
import { Pick } from './product/fields';

const empty = { name_az: '', sale_price: '0', unit: 'pcs', category_id: null as string | null };

type Props = {
  barcode: string;
  categories: readonly Category[];
  busy: boolean;
  /** Why it was not saved. */
  error: string | null;
  onCancel: () => void;
  onSave: (fields: Parameters<typeof createProduct>[0]) => Promise<void>;
};

/** The few fields of a product that was found on the shelf and not in the catalogue. */
export function ScannedProduct({ barcode, categories, busy, error, onCancel, onSave }: Props) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(empty);
  const [fault, setFault] = useState<string | null>(null);
  const set = (change: Partial<typeof empty>) => setDraft((now) => ({ ...now, ...change }));
  const save = () => {
    const name_az = draft.name_az.trim();
    if (!name_az) return setFault(t('mobile.products.required_name'));
    if (isBadMoney(draft.sale_price)) return setFault(t('mobile.crm2.bad_number'));
    setFault(null);
    return onSave({
      name_az,
      barcode: barcode || null,
      category_id: draft.category_id,
      sale_price: numberOf(draft.sale_price),
      vat_rate: 18,
      unit: draft.unit.trim() || 'pcs',
      active: true,
    });
  };
  const shown = fault ?? error;
  return (
    <View style={s.card}>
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
      {shown && <ErrorLine text={shown} />}
      <View style={s.buttons}>
        <Button look="soft" label={t('mobile.ui.cancel')} disabled={busy} onPress={onCancel} />
        <Button label={t('mobile.catalog_scan.save_next')} busy={busy} onPress={save} style={kit.fill} />
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, padding: 14, gap: 12 },
  buttons: { flexDirection: 'row', gap: 10 },
  code: { ...fonts.mono, fontSize: 14, color: colors.textMuted },
});
