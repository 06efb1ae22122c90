import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { textOf } from '@/i18n/i18n';
import { decimal, fmtDate, joined, uom, useStatusLabel } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { amountsOf } from '@/workspaces/sales/orderAmounts';
import { flowKey, flowTone } from '@/workspaces/sales/orderFlow';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';

/** The step that an order has reached, and that it was sold from the car. */
export function OrderPills({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const statusLabel = useStatusLabel();
  return (
    <View style={kit.wrap}>
      <Pill label={textOf(flowKey(order), { defaultValue: statusLabel(order.status) })} tone={flowTone(order)} />
      {order.expeditor_type === 'van_sale' && <Pill label={t('so.v11.et_van_sale')} tone="teal" />}
    </View>
  );
}

const TERMS = ['cash', 'card', 'credit'] as const;

export function OrderHead({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const terms = TERMS.find((one) => one === order.payment_terms);
  return (
    <Panel>
      <Text style={kit.heading}>{order.customer_name || '—'}</Text>
      <Text style={kit.muted}>{joined(fmtDate(order.entry_date), terms && t(`mobile.field.pay_${terms}`))}</Text>
      {order.delivery_date && (
        <Text style={kit.muted}>{`${t('mobile.field.order_delivery_date')}: ${fmtDate(order.delivery_date)}`}</Text>
      )}
      <OrderPills order={order} />
      <Text style={s.total}>{amountsOf(order)(order.total)}</Text>
    </Panel>
  );
}

export function OrderLines({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const write = amountsOf(order);
  return (
    <Panel title={t('mobile.field.order_lines')} gap={4}>
      {order.lines?.map((line, i) => (
        <Pair
          key={line.id}
          line={i > 0 ? 'above' : undefined}
          label={line.product_name || '—'}
          sub={`${decimal(line.qty)}${line.unit ? ` ${uom(line.unit)}` : ''} × ${write(line.unit_price)}`}
          value={write(line.line_total)}
          bold="both"
        />
      ))}
    </Panel>
  );
}

const s = StyleSheet.create({
  total: { ...fonts.displayMedium, fontSize: 26, color: colors.text, fontVariant: ['tabular-nums'] },
});
