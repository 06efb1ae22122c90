import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { fmtDateTime, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import type { DeliveryOrder, DeliveryStatus } from './calls';
import { openNavigation } from './navigate';
import { isPrepaid, isToCollect } from './order';

type Props = { order: DeliveryOrder; status: DeliveryStatus; sending: boolean };

export const toneOf = (status: DeliveryStatus): Tone =>
  status === 'delivered' ? 'green' : status === 'returned' || status === 'cancelled' ? 'red' : 'blue';

/** How the customer pays, as a pill. */
export function PayPill({ order }: { order: DeliveryOrder }) {
  const { t } = useTranslation();
  if (order.on_credit) return <Pill label={t('mobile.courier.on_credit')} tone="purple" />;
  const label = t(`delivery.pay_${order.paid_with ?? order.payment_type}`);
  return <Pill label={label} tone={isPrepaid(order) ? 'green' : 'orange'} />;
}

/** Who gets the goods, where, and what is to be collected. */
export function OrderHead({ order, status, sending }: Props) {
  const { t } = useTranslation();
  const door = [
    order.flat && `${t('delivery.flat')} ${order.flat}`,
    order.floor && `${t('delivery.floor')} ${order.floor}`,
    order.entrance && `${t('delivery.entrance')} ${order.entrance}`,
  ].filter(Boolean);
  const texts = [
    order.sales_order_doc_no && t('mobile.courier.so_doc', { doc: order.sales_order_doc_no }),
    order.address,
    door.join(' · '),
    order.time_window,
    order.note,
  ];
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>{order.customer_name ?? '—'}</Text>
        <Text style={kit.heading}>{money(isToCollect(order, status) ? order.amount_to_collect : order.total)}</Text>
      </View>
      <View style={kit.wrap}>
        <Pill label={t(`delivery.st_${status}`)} tone={toneOf(status)} />
        <PayPill order={order} />
        {order.urgent && <Pill label={t('delivery.urgent')} tone="red" />}
        {sending && <Pill label={t('mobile.courier.sending')} tone="orange" />}
      </View>
      {texts.filter(Boolean).map((text) => (
        <Text key={text} style={kit.text}>
          {text}
        </Text>
      ))}
    </Panel>
  );
}

/** What has become of the order, and the ways to the customer. */
export function OrderState({ order, status }: Omit<Props, 'sending'>) {
  const { t } = useTranslation();
  if (status === 'cancelled')
    return <Notice tone="red" text={`${t('delivery.cancel_reason')}: ${order.cancel_reason ?? '—'}`} />;
  const back = order.restocked_at && t('delivery.restocked_at', { at: fmtDateTime(order.restocked_at) });
  return (
    <>
      <View style={kit.row}>
        <Button
          style={kit.fill}
          look="soft"
          icon="navigation-variant-outline"
          label={t('mobile.courier.navigate')}
          leads
          onPress={() => openNavigation(order.lat, order.lng, order.address)}
        />
        {order.customer_phone && (
          <Button
            style={kit.fill}
            look="soft"
            tone="green"
            icon="phone-outline"
            label={t('delivery.call')}
            leads
            onPress={() => openLink(telUrl(order.customer_phone ?? ''))}
          />
        )}
      </View>
      {status === 'returned' && (
        <Notice
          tone="orange"
          text={[`${t('delivery.return_reason')}: ${order.return_reason ?? '—'}`, back].filter(Boolean).join('\n')}
        />
      )}
      {status === 'delivered' && order.delivered_at && (
        <Notice tone="green" text={`${t('delivery.st_delivered')} · ${fmtDateTime(order.delivered_at)}`} />
      )}
    </>
  );
}

export function OrderGoods({ order, status }: Omit<Props, 'sending'>) {
  const { t } = useTranslation();
  return (
    <>
      <SectionLabel>{t('delivery.sec_products')}</SectionLabel>
      <Panel gap={0}>
        {order.lines.map((line, i) => (
          <InnerRow
            key={line.id}
            first={i === 0}
            title={line.name}
            sub={[
              `${Number(line.qty) || 0} × ${money(line.unit_price)}`,
              line.serial_no && `${t('delivery.serial')}: ${line.serial_no}`,
            ]
              .filter(Boolean)
              .join(' · ')}
            value={money(line.line_total)}
          />
        ))}
        <Pair line="above" label={t('delivery.fee')} value={money(order.delivery_fee)} />
        <Pair label={t('delivery.total')} value={money(order.total)} bold="both" />
        {isToCollect(order, status) && (
          <Pair label={t('mobile.courier.to_collect')} value={money(order.amount_to_collect)} bold="both" />
        )}
      </Panel>
    </>
  );
}
