import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { nextBarcode } from '@/core/catalog';
import { useUiHidden } from '@/core/uiLayout';
import { inAzOrder } from '@/ui/azOrder';
import { Button } from '@/ui/button';
import { Across, ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { DecimalField, DigitField, MoneyField } from '@/ui/numberField';
import { isNoPercent } from '@/ui/numbers';
import { ScanField } from '@/ui/scan';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { categoryVisual } from '../categoryVisual';
import { ITEM_TYPES, type ProductDraft } from './draft';
import { Pick, type SectionProps } from './fields';
import { type FaCategory, isActiveBrand, type Options } from './useOptions';

const code = { autoCapitalize: 'none', autoCorrect: false, selectTextOnFocus: true } as const;

/** The units to choose from: those in use, and the ones that the product has already. */
export function unitOptions(options: Options, draft: ProductDraft) {
  return options.units
    .filter((u) => u.active || u.id === draft.uom_id || u.id === draft.alt_uom_id)
    .map((u) => ({ id: u.id, label: u.name_az || u.code }));
}

export function unitLabel(options: Options, id: string | null) {
  const unit = options.units.find((u) => u.id === id);
  return unit ? unit.name_az || unit.code : '…';
}

export function BasicSection({
  draft,
  set,
  options,
  onError,
}: SectionProps & { options: Options; onError: (e: unknown) => void }) {
  const { t } = useTranslation();
  const hidden = useUiHidden('product');
  const [scanning, setScanning] = useState(false);
  const extra = draft.extra_barcodes;
  const setExtra = (i: number, text: string) =>
    set({ extra_barcodes: extra.map((one, at) => (at === i ? text : one)) });
  return (
    <FormSection icon="cube-outline" title={t('mobile.mgmt.basic_info')} subtitle={t('mobile.mgmt.basic_info_sub')}>
      <Field
        label={t('mobile.products.name')}
        required
        autoCapitalize="sentences"
        placeholder={t('mobile.mgmt.product_name_placeholder')}
        value={draft.name_az}
        onChangeText={(name_az) => set({ name_az })}
      />
      {!hidden('field.name_ru') && (
        <Field
          label={t('mobile.inv2.product.name_ru')}
          autoCapitalize="sentences"
          value={draft.name_ru}
          onChangeText={(name_ru) => set({ name_ru })}
        />
      )}
      <View style={styles.line}>
        <View style={kit.fill}>
          <Field
            label={t('mobile.products.barcode')}
            placeholder={t('mobile.mgmt.barcode_placeholder')}
            {...code}
            value={draft.barcode}
            onChangeText={(barcode) => set({ barcode })}
          />
        </View>
        <Square
          icon={scanning ? 'close' : 'barcode-scan'}
          name={t('mobile.inventory.scan_short')}
          onPress={() => setScanning(!scanning)}
        />
        {!hidden('button.generate_barcode') && (
          <Square
            icon="auto-fix"
            name={t('mobile.inv2.product.generate_barcode')}
            onPress={() => nextBarcode().then((barcode) => set({ barcode }), onError)}
          />
        )}
      </View>
      {scanning && (
        <ScanField
          onScan={(barcode) => {
            set({ barcode });
            setScanning(false);
          }}
        />
      )}
      {(!hidden('field.extra_barcodes') || extra.some(Boolean)) && (
        <View style={styles.block}>
          <FieldLabel>{t('mobile.inv2.product.extra_barcodes')}</FieldLabel>
          {extra.map((text, i) => (
            <View key={i} style={styles.line}>
              <View style={kit.fill}>
                <Field {...code} value={text} onChangeText={(next) => setExtra(i, next)} />
              </View>
              <Square
                icon="close"
                name={`${text || `#${i + 1}`}: ${t('mobile.inv2.product.remove_barcode')}`}
                onPress={() => set({ extra_barcodes: extra.filter((_, at) => at !== i) })}
              />
            </View>
          ))}
          <Button
            size="s"
            look="soft"
            icon="plus"
            label={t('mobile.inv2.product.add_barcode')}
            style={styles.start}
            onPress={() => set({ extra_barcodes: [...extra, ''] })}
          />
        </View>
      )}
      <Pick
        label={t('mobile.inv2.product.uom')}
        required
        options={unitOptions(options, draft)}
        value={draft.uom_id}
        onChange={(uom_id) => set({ uom_id })}
      />
    </FormSection>
  );
}

const faName = (c: FaCategory, language: string) =>
  (language.startsWith('en') ? c.name_en : language.startsWith('ru') ? c.name_ru : null) || c.name;

export function GroupingSection({ draft, set, options }: SectionProps & { options: Options }) {
  const { t, i18n } = useTranslation();
  const hidden = useUiHidden('product');
  const dash = { id: null, label: '—' };
  return (
    <FormSection
      icon="tag-outline"
      title={t('mobile.inv2.product.grouping')}
      subtitle={t('mobile.inv2.product.grouping_sub')}
    >
      <Pick
        label={t('mobile.products.category')}
        options={[
          { id: null, label: t('mobile.products.no_category') },
          ...inAzOrder(options.categories, (c) => c.name).map((c) => ({
            id: c.id,
            label: c.name,
            ...categoryVisual(c.name),
          })),
        ]}
        value={draft.category_id}
        onChange={(category_id) => set({ category_id })}
      />
      {!hidden('field.brand') && (
        <Pick
          label={t('mobile.inv2.product.brand')}
          options={[
            dash,
            ...options.brands
              .filter((b) => isActiveBrand(b) || b.id === draft.brand_id)
              .map((b) => ({ id: b.id, label: b.name })),
          ]}
          value={draft.brand_id}
          onChange={(brand_id) => set({ brand_id })}
        />
      )}
      <Pick
        label={t('mobile.inv2.product.preferred_supplier')}
        options={[dash, ...options.suppliers.map((s) => ({ id: s.id, label: s.name }))]}
        value={draft.preferred_supplier_id}
        onChange={(preferred_supplier_id) => set({ preferred_supplier_id })}
      />
      <View style={styles.block}>
        <ChoiceChips
          label={t('mobile.inv2.product.item_type')}
          options={ITEM_TYPES}
          selected={draft.item_type}
          onSelect={(item_type) => set({ item_type })}
          labelOf={(type) => t(`mobile.inv2.product.it_${type}`)}
        />
        {draft.item_type === 'asset' && <Text style={kit.muted}>{t('mobile.inv2.product.it_asset_hint')}</Text>}
        {draft.item_type === 'non_stock' && <Text style={kit.muted}>{t('mobile.inv2.product.it_non_stock_hint')}</Text>}
      </View>
      {draft.item_type === 'asset' && (
        <Pick
          label={t('mobile.inv2.product.fa_category')}
          options={[
            { id: null, label: t('mobile.inv2.product.fa_none') },
            ...options.faCategories.map((c) => ({
              id: c.id,
              label: [c.code, faName(c, i18n.language)].filter(Boolean).join(' · '),
            })),
          ]}
          value={draft.fa_category_id}
          onChange={(fa_category_id) => set({ fa_category_id })}
        />
      )}
    </FormSection>
  );
}

export function PricingSection({ draft, set, options }: SectionProps & { options: Options }) {
  const { t } = useTranslation();
  const currencies = options.currencies.filter((c) => c.active);
  return (
    <FormSection icon="database-outline" title={t('mobile.mgmt.pricing')} subtitle={t('mobile.mgmt.pricing_sub')}>
      <Across>
        <MoneyField
          label={t(draft.sold_by_weight ? 'mobile.inv2.product.price_per_kg' : 'mobile.products.sale_price')}
          required
          value={draft.sale_price}
          onChange={(sale_price) => set({ sale_price })}
        />
        <DecimalField
          label={t('mobile.products.vat_rate')}
          isBad={isNoPercent}
          value={draft.vat_rate}
          onChange={(vat_rate) => set({ vat_rate })}
        />
      </Across>
      <DecimalField
        label={t('landed.net_weight')}
        helper={t('landed.net_weight_hint')}
        value={draft.net_weight_kg}
        onChange={(net_weight_kg) => set({ net_weight_kg })}
      />
      <Pick
        label={t('catalog_ext.currency')}
        options={[
          { id: null, label: t('catalog_ext.currency_default') },
          ...currencies.map((c) => ({ id: c.code, label: [c.code, c.symbol].filter(Boolean).join(' · ') })),
        ]}
        value={draft.currency_code}
        onChange={(currency_code) => set({ currency_code })}
      />
      <DigitField
        label={t('mobile.inv2.product.tax_code')}
        maxLength={20}
        placeholder={t('mobile.inv2.product.tax_code_ph')}
        value={draft.tax_code}
        onChange={(tax_code) => set({ tax_code })}
      />
    </FormSection>
  );
}

type PlacesProps = SectionProps & {
  options: Options;
  /** What the product costs at the places whose price nobody has typed. */
  there: Record<string, string>;
};

export function PlacePricesSection({ draft, set, options, there }: PlacesProps) {
  const { t } = useTranslation();
  if (options.places.length < 2) return null;
  return (
    <FormSection icon="storefront-outline" title={t('catalog.store_prices')} subtitle={t('catalog.store_prices_hint')}>
      {options.places.map((place) => (
        <MoneyField
          key={place.id}
          label={place.name}
          placeholder={draft.sale_price || '0.00'}
          value={draft.location_prices[place.id] ?? there[place.id] ?? ''}
          onChange={(price) => set({ location_prices: { ...draft.location_prices, [place.id]: price } })}
        />
      ))}
    </FormSection>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  block: { gap: 8 },
  start: { alignSelf: 'flex-start' },
});
