import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PurchasePrice } from '@/core/catalog';
import { Bin } from '@/ui/bin';
import { Across } from '@/ui/form';
import { fmtDate, joined, money, unbroken, uom } from '@/ui/format';
import { MoneyField, QtyField } from '@/ui/numberField';
import { isNoPrice } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { returnScanFocus } from '@/ui/scanFocus';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { POFormLine } from './lines';

type Props = {
  line: POFormLine;
  /** What the product last cost at this supplier. */
  price: PurchasePrice | undefined;
  onChange: (key: string, change: Partial<POFormLine>) => void;
  onRemove: (key: string) => void;
};

/** One product of an order: how many, and for how much. */
export function OrderLine({ line, price, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { key, name } = line;
  const sub = joined(line.extra?.is_gift && t('mobile.pur2.po.gift'), line.barcode || uom(line.unit));
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={2}>
            {name}
          </Text>
          {sub ? <Text style={kit.muted}>{sub}</Text> : null}
        </View>
        <Bin name={`${t('mobile.mgmt.remove')}: ${name}`} onPress={() => onRemove(key)} />
      </View>
      <Across>
        <QtyField
          label={t('mobile.purchasing.qty')}
          accessibilityLabel={`${name}: ${t('mobile.purchasing.qty')}`}
          value={line.qty}
          onChange={(qty) => onChange(key, { qty })}
          onSubmitEditing={returnScanFocus}
        />
        <MoneyField
          label={t('landed.col_price_incl_vat')}
          accessibilityLabel={`${name}: ${t('landed.col_price_incl_vat')}`}
          value={line.unit_cost}
          isBad={isNoPrice}
          onChange={(unit_cost) => onChange(key, { unit_cost })}
          onSubmitEditing={returnScanFocus}
        />
      </Across>
      <PriceNotes price={price} cost={line.avg_cost} />
    </Panel>
  );
}

/** What is known of the price. */
function PriceNotes({ price, cost }: { price: PurchasePrice | undefined; cost: number | null }) {
  const { t } = useTranslation();
  const last =
    price &&
    t('landed.last_buy', {
      price: money(price.unit_price),
      basis: t(price.vat_included ? 'landed.basis_incl' : 'landed.basis_excl'),
      supplier: price.supplier_name ?? '',
      date: fmtDate(price.price_date),
    });
  return (
    <>
      {last && <Text style={s.note}>{unbroken(price.po_doc_no ? `${last} (${price.po_doc_no})` : last)}</Text>}
      {cost !== null && <Text style={kit.muted}>{unbroken(t('landed.avg_info', { amount: money(cost) }))}</Text>}
    </>
  );
}

const s = StyleSheet.create({
  note: { ...kit.muted, color: colors.text },
});
