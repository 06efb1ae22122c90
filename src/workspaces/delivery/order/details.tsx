import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { openInMaps, toLatLng } from '@/core/position';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { fmtDateTime, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import type { OfficeOrder } from '../orders';
import { StatusPill, usePayText } from '../status';
import { useDeliveryText } from '../text';

/** Who gets the order, where and when. */
export function OrderFacts({ order }: { order: OfficeOrder }) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const link = useLink();
  const at = toLatLng(order.lat, order.lng);
  const phone = order.customer_phone;
  const address = [
    order.address,
    order.flat && `${dl('flat')} ${order.flat}`,
    order.floor && `${dl('floor')} ${order.floor}`,
    order.entrance && `${dl('entrance')} ${order.entrance}`,
  ].filter(Boolean);
  return (
    <>
      {order.sales_order_id && order.sales_order_doc_no && (
        <Panel
          title={`${dl('from_sales_order')}: ${order.sales_order_doc_no}`}
          onPress={link({ pathname: '/manage/sales/orders/[id]', params: { id: order.sales_order_id } })}
        />
      )}
      <Panel>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]}>{[order.doc_no, order.customer_name].filter(Boolean).join(' · ')}</Text>
          <StatusPill status={order.status} />
        </View>
        <Text style={kit.muted}>
          {[phone, dl(`src_${order.source}`)].filter(Boolean).join(' · ')}
          {order.urgent && <Text style={{ ...fonts.bodyBold, color: colors.danger }}>{` · ${dl('urgent')}`}</Text>}
        </Text>
        <Text style={kit.text}>{address.join(', ')}</Text>
        {order.time_window && <Text style={kit.text}>{`${dl('time_window')}: ${order.time_window}`}</Text>}
        {order.note && <Text style={kit.text}>{order.note}</Text>}
        <View style={kit.wrap}>
          {phone && (
            <Button
              size="s"
              look="soft"
              tone="green"
              icon="phone-outline"
              label={dl('call')}
              leads
              onPress={() => openLink(telUrl(phone))}
            />
          )}
          {at && (
            <Button
              size="s"
              look="soft"
              icon="map-marker-outline"
              label={t('mobile.field.open_map')}
              leads
              onPress={() => openInMaps(at, order.address ?? undefined)}
            />
          )}
        </View>
        {!at && <Notice tone="orange" text={dl('no_location')} />}
      </Panel>
    </>
  );
}

export function OrderGoods({ order }: { order: OfficeOrder }) {
  const { dl } = useDeliveryText();
  const payText = usePayText();
  return (
    <Panel gap={0}>
      {order.lines.map((line, i) => (
        <InnerRow
          key={line.id}
          first={i === 0}
          title={line.serial_no ? `${line.name} · SN ${line.serial_no}` : line.name}
          value={`${Number(line.qty) || 0} × ${money(line.unit_price)}`}
        />
      ))}
      <Pair label={dl('fee')} value={money(order.delivery_fee)} />
      <Pair label={dl('total')} value={money(order.total)} bold="both" />
      <Pair label={dl('payment')} value={payText(order)} none="hide" />
      {order.courier_name && <Pair label={dl('courier')} value={order.courier_name} none="hide" />}
      {order.return_reason && <Text style={kit.error}>{`${dl('return_reason')}: ${order.return_reason}`}</Text>}
      {order.cancel_reason && <Text style={kit.error}>{`${dl('cancel_reason')}: ${order.cancel_reason}`}</Text>}
      {order.restocked_at && (
        <Text style={[kit.text, { color: '#14663A' }]}>
          {dl('restocked_at', { at: fmtDateTime(order.restocked_at) })}
        </Text>
      )}
    </Panel>
  );
}

const PAYMENTS = ['cash', 'card', 'prepaid'];

/** What has happened to the order, the oldest first. */
export function OrderHistory({ order }: { order: OfficeOrder }) {
  const { dl } = useDeliveryText();
  const stepOf = ({ from, to, note, courier_name }: OfficeOrder['log'][number]) => {
    if (note?.startsWith('assign:')) return dl('assigned_to', { name: courier_name ?? '—' });
    const step = from && from !== to ? `${dl(`st_${from}`)} → ${dl(`st_${to}`)}` : dl(`st_${to}`);
    if (!note || note.startsWith('so:')) return step;
    return `${step} · ${to === 'delivered' && PAYMENTS.includes(note) ? dl(`pay_${note}`) : note}`;
  };
  return (
    <>
      <SectionLabel>{dl('history')}</SectionLabel>
      <Panel>
        {order.log.length === 0 && <Text style={kit.muted}>—</Text>}
        {order.log.map((entry, i) => (
          <Text key={`${entry.at} ${i}`} style={kit.text}>
            {`${fmtDateTime(entry.at)} · ${stepOf(entry)}`}
          </Text>
        ))}
      </Panel>
    </>
  );
}
