import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import {
  deleteProduct,
  fetchCategories,
  fetchQuickEntryEdit,
  lookupByBarcode,
  type ProductRecord,
} from '@/core/catalog';
import { fetchUoms } from '@/core/company/units';
import { inAzOrder } from '@/ui/azOrder';
import { ask } from '@/ui/dialog';
import { Across, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { isNoPercent, isNoPrice } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { ScanField } from '@/ui/scan';
import { Square } from '@/ui/square';
import { kit, ONE_LINE } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { randomEan13 } from '@/workspaces/catalog/barcodes';
import { errText } from '@/workspaces/catalog/errors';
import { Pick } from '@/workspaces/catalog/product/fields';
import {
  type Entry,
  entryFault,
  entryFields,
  isScanned,
  newEntry,
  nextEntry,
  type SavedEntry,
  saveEntry,
} from '@/workspaces/catalog/quickEntry';

const whyNot = errText('product');

const once = { focus: false };

export default function QuickEntryScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data: categories } = useFresh(fetchCategories, once);
  const { data: units } = useFresh(fetchUoms, once);
  const { data: opens } = useFresh(fetchQuickEntryEdit, once);
  const [entry, setEntry] = useState<Entry>(newEntry);
  const [saved, setSaved] = useState<SavedEntry[]>([]);
  const [holder, setHolder] = useState<{ code: string; name: string } | null>(null); // whose barcode it is
  const [scanning, setScanning] = useState(false);
  const [focus, setFocus] = useState(0); // the name field begins anew, and so gets the focus
  const codeField = useRef<TextInput>(null);
  const created = useRef<{ record: ProductRecord | null; of?: string }>({ record: null });
  const { busy, refusal, refuse, act } = useRecord(null, { errorText: whyNot });
  const set = (change: Partial<Entry>) => setEntry((now) => ({ ...now, ...change }));
  const setBarcode = (barcode: string) => {
    set({ barcode });
    setHolder(null);
  };

  const checkBarcode = async (text: string) => {
    const code = text.trim();
    const product = code ? await lookupByBarcode(code).catch(() => null) : null;
    setHolder(product && { code, name: product.name_az });
  };
  const save = async () => {
    if (busy) return;
    if (isScanned(entry)) {
      const code = entry.name_az.trim();
      setBarcode(code);
      set({ name_az: '' });
      refuse(null);
      setFocus(focus + 1);
      return checkBarcode(code);
    }
    const fault = entryFault(entry);
    if (fault) {
      refuse(t(fault));
      if (!entry.name_az.trim()) setFocus(focus + 1);
      return;
    }
    // Another product doesn't go on with what an earlier try has made.
    const { barcode } = entryFields(entry);
    const of = [entry.sold_by_weight, barcode ?? entry.name_az.trim()].join();
    if (created.current.of !== of) created.current = { record: null, of };
    await act(
      'save',
      () => saveEntry(entry, created.current),
      (done) => {
        setSaved((rows) => [...rows, done]);
        setHolder(null);
        setEntry((now) => nextEntry(entry, now));
        setFocus(focus + 1);
      },
    );
  };
  const copy = ({ id: _id, plu_code: _plu, scale_product_code: _scale, ...same }: SavedEntry) => {
    created.current = { record: null };
    setEntry({ ...same, barcode: '' });
    setHolder(null);
    codeField.current?.focus();
  };
  const remove = async ({ id, name_az }: SavedEntry) => {
    const sure = await ask({
      title: t('mobile.products.delete_confirm_title'),
      message: name_az,
      yes: t('mobile.products.delete'),
      danger: true,
    });
    if (sure) {
      await act(
        'delete',
        () => deleteProduct(id),
        () => setSaved((rows) => rows.filter((row) => row.id !== id)),
      );
    }
  };

  const unitName = (id: string | null) => {
    const unit = units?.find((one) => one.id === id);
    return unit && (unit.name_az || unit.code);
  };
  const detail = (row: SavedEntry) =>
    [
      row.barcode,
      row.plu_code && `PLU ${row.plu_code}`,
      categories?.find((one) => one.id === row.category_id)?.name,
      unitName(row.uom_id),
      money(entryFields(row).sale_price),
    ]
      .filter(Boolean)
      .join(' · ');
  return (
    <PageScroll
      error={refusal}
      foot={<FooterButton label={t('mobile.inv2.qe.save_next')} busy={busy === 'save'} onPress={save} />}
    >
      <Text style={kit.muted}>{t('mobile.inv2.qe.hint')}</Text>
      <FormSection icon="lightning-bolt-outline" title={t('mobile.inv2.qe.row', { n: saved.length + 1 })}>
        {entry.sold_by_weight ? (
          <Text style={kit.muted}>{t('mobile.inv2.qe.weighted_barcode')}</Text>
        ) : (
          <View style={s.field}>
            <FieldLabel>{t('mobile.products.barcode')}</FieldLabel>
            <View style={s.codes}>
              <View style={kit.fill}>
                <Field
                  ref={codeField}
                  accessibilityLabel={t('mobile.products.barcode')}
                  autoFocus={focus === 0} // for the first scan; the next ones go into the name
                  selectTextOnFocus
                  keyboardType="number-pad"
                  autoCapitalize="none"
                  autoCorrect={false}
                  placeholder={t('mobile.mgmt.barcode_placeholder')}
                  value={entry.barcode}
                  onChangeText={setBarcode}
                  onBlur={() => checkBarcode(entry.barcode)}
                  onSubmitEditing={() => setFocus(focus + 1)}
                />
              </View>
              <Square
                icon={scanning ? 'close' : 'barcode-scan'}
                name={t('mobile.inventory.scan_short')}
                onPress={() => setScanning(!scanning)}
              />
              <Square
                icon="auto-fix"
                name={t('mobile.inv2.product.generate_barcode')}
                onPress={() => setBarcode(randomEan13('20'))}
              />
            </View>
            {scanning && (
              <ScanField
                onScan={(barcode) => {
                  setBarcode(barcode);
                  setScanning(false);
                  checkBarcode(barcode);
                }}
              />
            )}
            {holder?.code === entry.barcode.trim() && (
              <Text style={s.taken}>{t('mobile.inv2.qe.barcode_taken', { name: holder.name })}</Text>
            )}
          </View>
        )}
        <Field
          key={focus}
          autoFocus={focus > 0}
          label={t('mobile.products.name')}
          required
          autoCapitalize="sentences"
          returnKeyType="done"
          value={entry.name_az}
          onChangeText={(name_az) => set({ name_az })}
          onSubmitEditing={save}
        />
        <Pick
          label={t('mobile.products.category')}
          value={entry.category_id}
          onChange={(category_id) => set({ category_id })}
          options={[
            { id: null, label: t('mobile.products.no_category') },
            ...inAzOrder(categories ?? [], (one) => one.name).map(({ id, name }) => ({ id, label: name })),
          ]}
        />
        <Pick
          label={t('mobile.inv2.product.uom')}
          value={entry.uom_id}
          onChange={(uom_id) => set({ uom_id })}
          options={[
            { id: null, label: '—' },
            ...(units ?? [])
              .filter((unit) => unit.active)
              .map((unit) => ({ id: unit.id, label: unit.name_az || unit.code })),
          ]}
        />
        <Across>
          <MoneyField
            label={t('catalog.cost_price')}
            isBad={isNoPrice}
            value={entry.cost_price}
            onChange={(cost_price) => set({ cost_price })}
          />
          <MoneyField
            label={t(entry.sold_by_weight ? 'mobile.inv2.product.price_per_kg' : 'mobile.products.sale_price')}
            isBad={isNoPrice}
            value={entry.sale_price}
            onChange={(sale_price) => set({ sale_price })}
          />
          <DecimalField
            label={t('mobile.products.vat_rate')}
            isBad={isNoPercent}
            value={entry.vat_rate}
            onChange={(vat_rate) => set({ vat_rate })}
          />
        </Across>
        <ToggleRow
          title={t('mobile.inv2.product.sold_by_weight')}
          subtitle={t('mobile.inv2.qe.weighted_hint')}
          value={entry.sold_by_weight}
          onChange={(sold_by_weight) => set({ sold_by_weight })}
        />
      </FormSection>
      {saved.length > 0 && (
        <FormSection icon="check-circle-outline" title={t('mobile.inv2.qe.saved_n', { count: saved.length })}>
          {[...saved].reverse().map((row) => (
            <View key={row.id} style={kit.row}>
              <Tap
                style={kit.fill}
                disabled={!opens}
                onPress={() => router.navigate({ pathname: '/manage/inventory/catalog/[id]', params: { id: row.id } })}
              >
                <Text style={kit.strong} numberOfLines={ONE_LINE}>
                  {row.name_az}
                </Text>
                <Text style={kit.muted} numberOfLines={2}>
                  {detail(row)}
                </Text>
              </Tap>
              <Square icon="content-copy" name={t('mobile.inv2.qe.copy')} onPress={() => copy(row)} />
              <Square
                color={colors.danger}
                icon="trash-can-outline"
                name={t('mobile.products.delete')}
                onPress={() => remove(row)}
              />
            </View>
          ))}
        </FormSection>
      )}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  field: { gap: 6 },
  codes: { flexDirection: 'row', gap: 8, alignItems: 'flex-end' },
  taken: { ...kit.muted, color: TINT.orange.fg },
});
