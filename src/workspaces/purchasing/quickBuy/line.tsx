import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across, Field } from '@/ui/form';
import { money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { MoneyField, QtyField } from '@/ui/numberField';
import { isNoPrice } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { type PickerOption, SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { returnScanFocus } from '@/ui/scanFocus';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { type QbLine, totalOf } from './lines';

const NEW = 'new';

type Props = {
  line: QbLine;
  position: number;
  /** The vendors to choose from. */
  vendors: readonly PickerOption[];
  /** The product is there, and nobody to buy it from. */
  noVendor: boolean;
  onChange: (key: string, change: Partial<QbLine>) => void;
  onRemove: (key: string) => void;
  onBarcode: (key: string) => Promise<unknown>;
};

/** One product of a quick purchase: what, from whom, how many, and for how much. */
export function QuickBuyLine({ line, position, vendors, noVendor, onChange, onRemove, onBarcode }: Props) {
  const { t } = useTranslation();
  const [names, setNames] = useState(line.supplier_new_name !== ''); // a new vendor is being named
  const set = (change: Partial<QbLine>) => onChange(line.key, change);
  const made = line.mode === 'new';
  const name = (made ? line.name : line.label) || '—';
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={kit.muted}>{position}</Text>
        <View style={kit.fill}>
          {made ? (
            <Pill label={t('mobile.misc4.qb.new_badge')} tone="green" />
          ) : (
            <>
              <Text style={kit.title} numberOfLines={2}>
                {name}
              </Text>
              {line.barcode ? <Text style={kit.muted}>{line.barcode}</Text> : null}
            </>
          )}
        </View>
        <Bin name={`${t('mobile.misc4.qb.remove')}: ${name}`} onPress={() => onRemove(line.key)} />
      </View>
      {made && (
        <>
          <Field
            placeholder={t('mobile.misc4.qb.product_name_placeholder')}
            accessibilityLabel={t('mobile.misc4.qb.product_name_placeholder')}
            value={line.name}
            onChangeText={(text) => set({ name: text })}
            onSubmitEditing={returnScanFocus}
          />
          <View style={kit.row}>
            <View style={kit.fill}>
              <Field
                placeholder={t('mobile.misc4.qb.col_barcode')}
                accessibilityLabel={t('mobile.misc4.qb.col_barcode')}
                selectTextOnFocus
                value={line.barcode}
                onChangeText={(barcode) => set({ barcode })}
                onSubmitEditing={returnScanFocus}
              />
            </View>
            <Tap name={t('mobile.misc4.qb.generate_barcode')} onPress={() => onBarcode(line.key)} style={s.icon}>
              <Icon name="barcode" size={26} color={colors.primary} />
            </Tap>
          </View>
        </>
      )}
      {names ? (
        <View style={s.vendor}>
          <View style={kit.fill}>
            <Field
              label={t('mobile.misc4.qb.col_vendor')}
              placeholder={t('mobile.misc4.qb.new_vendor_placeholder')}
              value={line.supplier_new_name}
              onChangeText={(text) => set({ supplier_new_name: text, supplier_id: '' })}
              autoFocus={line.supplier_new_name === ''}
            />
          </View>
          <Tap
            name={t('mobile.misc4.qb.clear')}
            onPress={() => {
              set({ supplier_new_name: '' });
              setNames(false);
            }}
            style={s.icon}
          >
            <Icon name="close" size={22} color={colors.textMuted} />
          </Tap>
        </View>
      ) : (
        <SelectField
          title={t('mobile.misc4.qb.col_vendor')}
          captioned
          placeholder={noVendor ? t('mobile.misc4.qb.vendor_required_short') : '—'}
          options={[{ id: NEW, label: t('mobile.misc4.qb.new_vendor_option'), icon: 'plus' }, ...vendors]}
          selectedId={line.supplier_id || undefined}
          onSelect={(id) => {
            set({ supplier_id: id === NEW ? '' : (id ?? ''), supplier_new_name: '' });
            setNames(id === NEW);
          }}
        />
      )}
      {noVendor && <Text style={{ color: colors.warning }}>{t('mobile.misc4.err_qb.vendor_required')}</Text>}
      <Across>
        <QtyField
          label={t('mobile.misc4.qb.col_qty')}
          accessibilityLabel={`${name}: ${t('mobile.misc4.qb.col_qty')}`}
          value={line.qty}
          onChange={(qty) => set({ qty })}
          onSubmitEditing={returnScanFocus}
        />
        <MoneyField
          label={t('mobile.misc4.qb.col_purchase_price')}
          accessibilityLabel={`${name}: ${t('mobile.misc4.qb.col_purchase_price')}`}
          value={line.purchase_price}
          isBad={isNoPrice}
          onChange={(purchase_price) => set({ purchase_price })}
          onSubmitEditing={returnScanFocus}
        />
        <MoneyField
          label={t('mobile.misc4.qb.col_sale_price')}
          accessibilityLabel={`${name}: ${t('mobile.misc4.qb.col_sale_price')}`}
          placeholder={made ? '0.00' : t('mobile.misc4.qb.unchanged')}
          value={line.sale_price}
          isBad={isNoPrice}
          onChange={(sale_price) => set({ sale_price })}
          onSubmitEditing={returnScanFocus}
        />
      </Across>
      <Pair label={t('mobile.misc4.qb.col_total')} value={money(totalOf([line]))} bold="both" />
    </Panel>
  );
}

const s = StyleSheet.create({
  icon: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -8 },
  vendor: { flexDirection: 'row', alignItems: 'flex-end', gap: 12 },
});
