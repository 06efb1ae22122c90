import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Rule } from '@/ui/cards';
import { decimal, fmtDate, joined, uom } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { amountsOf } from '../orderAmounts';
import type { OrderLot, SalesOrder, SalesOrderLine } from '../orderRecord';
import type { FullOrder } from './useOrderCard';

type Write = ReturnType<typeof amountsOf>;
const withUnit = (qty: SalesOrderLine['base_qty'], unit: string | null | undefined) =>
  `${decimal(numberOf(qty))}${unit ? ` ${uom(unit)}` : ''}`;

function lotText({ lot_no, expiry_date, qty }: OrderLot, among: number) {
  const name = expiry_date ? `${lot_no} (${fmtDate(expiry_date)})` : lot_no;
  return among > 1 ? `${name} · ${decimal(numberOf(qty))}` : name;
}

export function OrderLines({ order }: { order: FullOrder }) {
  const write = amountsOf(order);
  return (
    <Panel>
      {order.lines.map((line, i) => (
        <Line key={line.id} line={line} write={write} first={i === 0} />
      ))}
    </Panel>
  );
}

function Line({ line, write, first }: { line: SalesOrderLine; write: Write; first: boolean }) {
  const { t } = useTranslation();
  const { unit, alt_unit, base_qty, base_unit, lots, is_gift } = line;
  const [discount, vat, list] = [line.discount_amount, line.vat_rate, line.gift_list_price].map((v) => numberOf(v));
  const base = alt_unit && base_qty ? `  (= ${withUnit(base_qty, base_unit)})` : '';
  const less = joined(
    discount > 0 && `${t('mobile.sales2.discount')}: ${write(discount)}`,
    vat > 0 && `${t('mobile.sales2.vat')} ${decimal(vat)}%: ${write(line.vat_amount)}`,
  );
  const gift = joined(
    `${t('mobile.sales2.gift_reason')}: ${line.gift_reason_name || '—'}`,
    list > 0 && t('mobile.sales2.gift.value_info', { value: write(list * numberOf(line.qty)) }),
  );
  return (
    <View style={[s.line, !first && kit.divided, is_gift && s.gift]}>
      <View style={kit.fill}>
        <Text style={kit.strong}>{`${is_gift ? '🎁 ' : ''}${line.product_name || '—'}`}</Text>
        <Text style={kit.muted}>{`${withUnit(line.qty, unit)} × ${write(line.unit_price)}${base}`}</Text>
        {less !== '' && <Text style={kit.muted}>{less}</Text>}
        {is_gift && <Text style={kit.muted}>{gift}</Text>}
        {line.description ? <Text style={kit.muted}>{line.description}</Text> : null}
        {lots && lots.length > 0 && (
          <Text style={kit.muted}>
            {`${t('mobile.sales2.lot')}: ${lots.map((lot) => lotText(lot, lots.length)).join(', ')}`}
          </Text>
        )}
      </View>
      <Text style={kit.amount}>{write(line.line_total)}</Text>
    </View>
  );
}

export function OrderTotals({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const write = amountsOf(order);
  const balance = numberOf(order.balance_amount);
  return (
    <Panel>
      <Pair label={t('mobile.sales2.subtotal')} value={write(order.subtotal)} none="hide" />
      <Pair label={t('mobile.sales2.discount_total')} value={`−${write(order.discount_total)}`} />
      <Pair label={t('mobile.sales2.vat_total')} value={write(order.vat_total)} none="hide" />
      <Rule />
      <Pair label={t('mobile.sales2.grand_total')} value={write(order.total)} bold="both" none="hide" />
      {numberOf(order.commission_amount) > 0 && (
        <>
          <Rule />
          <Pair
            label={t('mobile.sales2.commission', {
              name: order.channel_name ?? '',
              pct: decimal(numberOf(order.commission_pct)),
            })}
            value={`−${write(order.commission_amount)}`}
            color={colors.warning}
          />
          <Pair
            label={t('mobile.sales2.net_after_commission')}
            value={write(order.net_after_commission)}
            color={TINT.green.fg}
            none="hide"
          />
        </>
      )}
      {order.status === 'completed' && order.paid_amount != null && (
        <>
          <Rule />
          <Pair label={t('mobile.sales2.paid_amount')} value={write(order.paid_amount)} none="hide" />
          <Pair
            label={t('mobile.sales2.balance_amount')}
            value={write(order.balance_amount)}
            color={balance > 0 ? colors.warning : TINT.green.fg}
            none="hide"
          />
        </>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  line: { flexDirection: 'row', gap: 12, paddingVertical: 8 },
  gift: { marginHorizontal: -8, paddingHorizontal: 8, borderRadius: 10, backgroundColor: TINT.orange.bg },
});
