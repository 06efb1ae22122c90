import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { decimal, fmtDate, joined, money, NONE, serverQty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT, toneOf } from '@/ui/theme';
import { unitText } from '../bom/units';
import type { ProductionOrder } from '../productionOrders';
import { PO_TONE, PRIORITY_TONE, poStatusText } from '../texts';
import { costOf, remainingOf } from './rules';

/** What is made, how much of it, until when and for how much. */
export function OrderHead({ order }: { order: ProductionOrder }) {
  const { t } = useTranslation();
  const { status, priority, due_date, sales_order_no } = order;
  const { actual, total, unit } = costOf(order);
  const qty = (value: ProductionOrder['planned_qty']) => `${serverQty(value)} ${unitText(order.uom)}`;
  return (
    <Panel>
      <View style={[kit.row, { flexWrap: 'wrap' }]}>
        <Pill label={poStatusText(status)} tone={toneOf(PO_TONE, status)} />
        {order.has_shortage && <Pill label={t('mobile.mfg2.po.shortage')} tone="red" />}
        {(priority ?? 3) !== 3 && (
          <Pill
            label={codeText('mobile.mfg2.prio.', String(priority))}
            tone={toneOf(PRIORITY_TONE, String(priority))}
          />
        )}
      </View>
      <Text style={kit.heading}>{order.product_name || NONE}</Text>
      <Pair label={t('mobile.mfg2.po.planned')} value={qty(order.planned_qty)} />
      <Pair label={t('mobile.mfg2.po.accepted')} value={qty(order.accepted_qty)} color={TINT.green.fg} />
      <Pair
        bold="value"
        label={t(actual ? 'mobile.mfg2.head.total_actual' : 'mobile.mfg2.head.total_plan')}
        value={total === null ? NONE : money(total)}
      />
      <Pair
        label={t(actual ? 'mobile.mfg2.head.unit_actual' : 'mobile.mfg2.head.unit_plan')}
        value={unit === null ? NONE : `${decimal(unit, 4)} ₼`}
        color={colors.primary}
      />
      {due_date && <Pair label={t('mobile.mfg2.po.due_date')} value={fmtDate(due_date)} />}
      {sales_order_no && (
        <Pair label={t('mobile.mfg2.po.sales_order')} value={joined(sales_order_no, order.customer_name)} />
      )}
    </Panel>
  );
}

/** What has become of the planned quantity, once something has. */
export function Balance({ order }: { order: ProductionOrder }) {
  const { t } = useTranslation();
  const { accepted_qty, rejected_qty, scrap_qty } = order;
  if (![accepted_qty, rejected_qty, scrap_qty].some((qty) => Number(qty) > 0)) return null;
  const left = remainingOf(order);
  const parts = [
    `${t('mobile.mfg2.po.accepted')} ${serverQty(accepted_qty)}`,
    `${t('mobile.mfg2.po.rejected')} ${serverQty(rejected_qty)}`,
    `${t('mobile.mfg2.po.scrap')} ${serverQty(scrap_qty)}`,
    ...(left === 0 ? [] : [`${t('mobile.mfg2.po.remaining')} ${serverQty(left)}`]),
  ];
  const plan = `${t('mobile.mfg2.po.planned')} ${serverQty(order.planned_qty)} ${unitText(order.uom)}`;
  return <Text style={kit.muted}>{`${plan} = ${parts.join(' + ')}`}</Text>;
}
