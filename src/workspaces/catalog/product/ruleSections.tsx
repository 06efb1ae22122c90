import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fetchNextScaleCodes } from '@/core/catalog';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { Across, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { decimal, fmtDate, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { isBadCost, num } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { weightBarcode } from '../barcodes';
import { automaticPrice, promoFault, reorderFault, weighedFault } from './draft';
import { Pick, type SectionProps } from './fields';
import { unitLabel, unitOptions } from './mainSections';
import type { Options } from './useOptions';

export type PurchasePriceRow = {
  supplier_id: string;
  supplier_name: string | null;
  price_date: string;
  unit_price: string | number;
  vat_included: boolean;
  unit_price_ex_vat: string | number;
};

type CostProps = SectionProps & { id?: string; editable: boolean; prices: readonly PurchasePriceRow[] };

export function CostSection({ id, draft, set, editable, prices }: CostProps) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <FormSection icon="calculator-variant-outline" title={t('landed.tab_cost')}>
      <MoneyField
        label={t('mobile.products.cost_field')}
        isBad={isBadCost}
        helper={t(editable ? 'mobile.products.cost_field_hint' : 'mobile.products.cost_field_docs')}
        placeholder="0.00"
        editable={editable}
        value={draft.cost}
        onChange={(cost) => set({ cost })}
      />
      {id && prices.length === 0 && (
        <InnerRow first title={t('landed.purchase_price')} sub={t('landed.no_purchase_price')} />
      )}
      {id &&
        prices.map((p, i) => (
          <InnerRow
            key={`${p.supplier_id}|${p.price_date}`}
            first={i === 0}
            title={t('landed.last_purchase_label', { supplier: p.supplier_name ?? '', date: fmtDate(p.price_date) })}
            sub={[
              `${money(p.unit_price)} ${t(p.vat_included ? 'landed.basis_incl' : 'landed.basis_excl')}`,
              p.vat_included && t('landed.ex_vat_short', { amount: decimal(p.unit_price_ex_vat, 2) }),
            ]
              .filter(Boolean)
              .join(' · ')}
          />
        ))}
      {id && (
        <InnerRow
          title={t('landed.tab_cost')}
          right={<Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={() => router.navigate({ pathname: '/manage/inventory/catalog/cost/[id]', params: { id } })}
        />
      )}
    </FormSection>
  );
}

export function SecondUnitSection({ draft, set, options }: SectionProps & { options: Options }) {
  const { t } = useTranslation();
  const [base, alt] = [unitLabel(options, draft.uom_id), unitLabel(options, draft.alt_uom_id)];
  const price = automaticPrice(draft);
  return (
    <FormSection icon="swap-horizontal" title={t('mobile.inv2.product.alt_title')}>
      <ToggleRow
        title={t('mobile.inv2.product.alt_toggle', { unit: base })}
        value={draft.alt_on}
        onChange={(alt_on) => set({ alt_on })}
      />
      {draft.alt_on && (
        <>
          <Pick
            label={t('mobile.inv2.product.alt_unit')}
            required
            options={unitOptions(options, draft).filter((u) => u.id !== draft.uom_id)}
            value={draft.alt_uom_id}
            onChange={(alt_uom_id) => set({ alt_uom_id })}
          />
          <View style={{ gap: 6 }}>
            <FieldLabel required>{t('mobile.inv2.product.alt_factor')}</FieldLabel>
            <View style={kit.row}>
              <Text style={kit.strong}>{`1 ${alt} =`}</Text>
              <DecimalField
                accessibilityLabel={t('mobile.inv2.product.alt_factor')}
                style={styles.factor}
                terse
                isBad={(text) => !(num(text) > 0)}
                placeholder="0,5"
                value={draft.alt_factor}
                onChange={(alt_factor) => set({ alt_factor })}
              />
              <Text style={kit.strong}>{base}</Text>
            </View>
          </View>
          <MoneyField
            label={t('mobile.inv2.product.alt_price', { unit: alt })}
            helper={
              price === null
                ? t('mobile.inv2.product.alt_auto_none')
                : t('mobile.inv2.product.alt_auto_price', { price: money(price) })
            }
            value={draft.alt_sale_price}
            onChange={(alt_sale_price) => set({ alt_sale_price })}
          />
          <Text style={kit.muted}>
            {t('mobile.inv2.product.alt_stock_note', { base, alt, factor: draft.alt_factor.replace('.', ',') || '…' })}
          </Text>
        </>
      )}
    </FormSection>
  );
}

export function ScaleSection({ draft, set }: SectionProps) {
  const { t } = useTranslation();
  const fault = weighedFault(draft);
  const toggle = async (sold_by_weight: boolean) => {
    set({ sold_by_weight });
    if (!sold_by_weight || draft.barcode.trim()) return;
    const codes = await fetchNextScaleCodes().catch(() => null);
    if (!codes) return;
    const [scale, plu] = [String(codes.next_scale_product_code), String(codes.next_plu_code)];
    set((now) => ({
      barcode: now.barcode.trim() ? now.barcode : weightBarcode(scale),
      plu_code: now.plu_code.trim() ? now.plu_code : plu,
      scale_product_code: now.scale_product_code.trim() ? now.scale_product_code : scale,
    }));
  };
  return (
    <FormSection icon="scale" title={t('mobile.inv2.product.scale_title')}>
      <ToggleRow
        title={t('mobile.inv2.product.sold_by_weight')}
        subtitle={t('mobile.inv2.product.sold_by_weight_hint')}
        value={draft.sold_by_weight}
        onChange={toggle}
      />
      {draft.sold_by_weight && (
        <>
          <Across>
            <DigitField
              label={t('mobile.inv2.product.plu_code')}
              required
              value={draft.plu_code}
              onChange={(plu_code) => set({ plu_code })}
            />
            <DigitField
              label={t('mobile.inv2.product.scale_product_code')}
              value={draft.scale_product_code}
              onChange={(scale_product_code) => set({ scale_product_code })}
            />
          </Across>
          <Text style={kit.muted}>{t('mobile.inv2.product.scale_product_code_desc')}</Text>
          <Field
            label={t('mobile.inv2.product.scale_label_name')}
            maxLength={40}
            placeholder={draft.name_az.slice(0, 40)}
            value={draft.scale_label_name}
            onChangeText={(scale_label_name) => set({ scale_label_name })}
          />
          <Across>
            <Field
              label={t('mobile.inv2.product.scale_department')}
              maxLength={40}
              placeholder={t('mobile.inv2.product.scale_department_hint')}
              value={draft.scale_department}
              onChangeText={(scale_department) => set({ scale_department })}
            />
            <DigitField
              label={t('mobile.inv2.product.shelf_life_days')}
              value={draft.shelf_life_days}
              onChange={(shelf_life_days) => set({ shelf_life_days })}
            />
          </Across>
          <ToggleRow
            title={t('mobile.inv2.product.active_for_scale')}
            value={draft.active_for_scale}
            onChange={(active_for_scale) => set({ active_for_scale })}
          />
        </>
      )}
      {fault && <ErrorLine text={t(`mobile.inv2.product.${fault}`)} />}
    </FormSection>
  );
}

export function PromotionSection({ draft, set }: SectionProps) {
  const { t } = useTranslation();
  const fault = promoFault(draft);
  return (
    <FormSection icon="sale" title={t('mobile.inv2.product.promo_title')}>
      <MoneyField
        label={t('mobile.inv2.product.promo_price')}
        value={draft.promo_price}
        onChange={(promo_price) => set({ promo_price })}
      />
      <DateField
        label={t('mobile.inv2.product.promo_from')}
        value={draft.promo_from}
        onChange={(promo_from) => set({ promo_from })}
        withTime
        clearable
      />
      <DateField
        label={t('mobile.inv2.product.promo_until')}
        value={draft.promo_until}
        onChange={(promo_until) => set({ promo_until })}
        withTime
        clearable
      />
      {fault && <ErrorLine text={t(`mobile.inv2.product.${fault}`)} />}
    </FormSection>
  );
}

export function ReorderSection({ draft, set }: SectionProps) {
  const { t } = useTranslation();
  const fault = reorderFault(draft);
  return (
    <FormSection icon="clipboard-list-outline" title={t('mobile.inv2.product.reorder_title')}>
      <Across>
        <DecimalField
          label={t('mobile.inv2.product.reorder_threshold')}
          value={draft.reorder_threshold}
          onChange={(reorder_threshold) => set({ reorder_threshold })}
        />
        <DecimalField
          label={t('mobile.inv2.product.reorder_qty')}
          value={draft.reorder_qty}
          onChange={(reorder_qty) => set({ reorder_qty })}
        />
      </Across>
      {fault && <ErrorLine text={t(`mobile.inv2.product.${fault}`)} />}
      <ToggleRow
        title={t('mobile.inv2.product.track_batches')}
        subtitle={t('mobile.inv2.product.track_batches_hint')}
        value={draft.track_batches}
        onChange={(track_batches) => set({ track_batches })}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  factor: { width: 92, textAlign: 'right' },
});
