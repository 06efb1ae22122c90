import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ChosenChip } from '@/ui/chipSet';
import { FieldBox } from '@/ui/fieldBox';
import { DateRangeSheet, rangeLabel } from '@/ui/filters';
import { Across, ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { NONE } from '@/ui/format';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { PickerSheet, SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { hasPct, isOverPct, type PromotionFormValues } from './formRules';
import type { usePromoLookups } from './lookups';
import { PROMO_TYPES } from './promotions';

type Props = {
  form: PromotionFormValues;
  set: (change: Partial<PromotionFormValues>) => void;
  lookups: ReturnType<typeof usePromoLookups>;
};

export function MainSection({ form, set }: Omit<Props, 'lookups'>) {
  const { t } = useTranslation();
  const kind = form.promo_type;
  return (
    <FormSection
      icon="sale"
      title={t('mobile.sales2.promo.section_main')}
      subtitle={t('mobile.sales2.promo.section_main_sub')}
    >
      <Field
        label={t('promotions.col_name')}
        required
        maxLength={120}
        placeholder={t('mobile.sales2.promo.name_ph')}
        value={form.name}
        onChangeText={(name) => set({ name })}
      />
      <View style={{ gap: 6 }}>
        <ChoiceChips
          label={t('promotions.col_type')}
          options={PROMO_TYPES}
          selected={kind}
          onSelect={(promo_type) => set({ promo_type })}
          labelOf={(one) => t(`mobile.sales2.promo.type_${one}`)}
        />
        {PROMO_TYPES.includes(kind) && <Text style={kit.muted}>{t(`mobile.sales2.promo.type_${kind}_hint`)}</Text>}
      </View>
    </FormSection>
  );
}

/** What the chosen kind is about. */
export function RuleSection({ form, set, lookups }: Props) {
  const { t } = useTranslation();
  const kind = form.promo_type;
  const section = { form, set, lookups };
  return (
    <FormSection icon="target" title={t('mobile.sales2.promo.section_rule')}>
      {(kind === 'product' || kind === 'bogo') && <Products {...section} />}
      {(kind === 'category' || kind === 'bogo') && <CategoryChoice {...section} />}
      {kind === 'coupon' && (
        <Field
          label={t('promotions.coupon_code')}
          required
          maxLength={40}
          autoCapitalize="characters"
          autoCorrect={false}
          placeholder={t('mobile.sales2.promo.code_ph')}
          helper={t('mobile.sales2.promo.code_help')}
          value={form.code}
          onChangeText={(code) => set({ code })}
        />
      )}
      {hasPct(kind) && (
        <DecimalField
          label={t('promotions.col_discount')}
          required
          fault={isOverPct(form.discount_pct) ? t('mobile.sales2.promo.err_pct') : undefined}
          value={form.discount_pct}
          onChange={(discount_pct) => set({ discount_pct })}
        />
      )}
      {kind === 'bogo' && (
        <Across>
          {(['bogo_buy', 'bogo_get'] as const).map((part) => (
            <DecimalField
              key={part}
              label={t(`mobile.sales2.promo.${part}`)}
              required
              keyboardType="number-pad"
              value={form[`${part}_qty`]}
              onChange={(qty) => set({ [`${part}_qty`]: qty })}
            />
          ))}
        </Across>
      )}
      {kind === 'spend_free' && <Gift {...section} />}
    </FormSection>
  );
}

/** Also found by its barcode, which a scanner types into the search. */
const optionOf = ({ id, name_az, barcode }: Props['lookups']['products'][number]) => ({
  id,
  label: name_az,
  keywords: barcode,
});

function Products({ form, set, lookups }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const chosen = form.product_ids;
  return (
    <View style={{ gap: 8 }}>
      <FieldLabel required={form.promo_type === 'product'}>{t('mobile.sales2.promo.products')}</FieldLabel>
      {chosen.length > 0 && (
        <View style={kit.wrap}>
          {chosen.map((id) => {
            const name = lookups.productName.get(id) ?? '…';
            return (
              <ChosenChip
                key={id}
                label={name}
                name={`${t('mobile.sales2.promo.remove_product')}: ${name}`}
                onRemove={() => set({ product_ids: chosen.filter((one) => one !== id) })}
              />
            );
          })}
        </View>
      )}
      <Button look="soft" icon="plus" label={t('mobile.sales2.promo.add_product')} onPress={() => setOpen(true)} />
      <PickerSheet
        visible={open}
        title={t('mobile.sales2.promo.add_product')}
        options={lookups.products.filter(({ id }) => !chosen.includes(id)).map(optionOf)}
        onSelect={(id) => {
          setOpen(false);
          if (id) set({ product_ids: [...chosen, id] });
        }}
        onClose={() => setOpen(false)}
      />
    </View>
  );
}

function CategoryChoice({ form, set, lookups }: Props) {
  const { t } = useTranslation();
  const alone = form.promo_type === 'category';
  return (
    <View style={{ gap: 6 }}>
      <FieldLabel required={alone}>{t(`mobile.sales2.promo.${alone ? 'category' : 'category_or'}`)}</FieldLabel>
      <SelectField
        title={t('mobile.sales2.promo.category')}
        icon="shape-outline"
        placeholder={NONE}
        options={[{ id: null, label: NONE }, ...lookups.categories.map(({ id, name }) => ({ id, label: name }))]}
        selectedId={form.category_id}
        onSelect={(category_id) => set({ category_id })}
      />
    </View>
  );
}

function Gift({ form, set, lookups }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <MoneyField
        label={t('mobile.sales2.promo.spend_threshold')}
        required
        value={form.spend_threshold}
        onChange={(spend_threshold) => set({ spend_threshold })}
      />
      <SelectField
        title={t('mobile.sales2.promo.free_product')}
        captioned
        required
        icon="gift-outline"
        placeholder={t('mobile.sales2.promo.choose_product')}
        options={lookups.products.map(optionOf)}
        selectedId={form.free_product_id}
        onSelect={(free_product_id) => set({ free_product_id })}
      />
      <DecimalField
        label={t('mobile.sales2.promo.free_qty')}
        keyboardType="number-pad"
        value={form.free_product_qty}
        onChange={(free_product_qty) => set({ free_product_qty })}
      />
    </>
  );
}

/** When it runs, and whether it does. */
export function WindowSection({ form, set }: Omit<Props, 'lookups'>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const title = t('mobile.sales2.promo.section_window');
  return (
    <FormSection icon="calendar-range" title={title} subtitle={t('mobile.sales2.promo.section_window_sub')}>
      <FieldBox
        name={title}
        text={rangeLabel(form.starts_at, form.ends_at)}
        placeholder={t('mobile.sales2.promo.no_window')}
        onPress={() => setOpen(true)}
      />
      <DateRangeSheet
        visible={open}
        from={form.starts_at}
        to={form.ends_at}
        onApply={(starts_at, ends_at) => {
          setOpen(false);
          set({ starts_at, ends_at });
        }}
        onClose={() => setOpen(false)}
      />
      <ToggleRow
        title={t('common.status_active')}
        subtitle={t('mobile.sales2.promo.active_sub')}
        value={form.active}
        onChange={(active) => set({ active })}
      />
    </FormSection>
  );
}
