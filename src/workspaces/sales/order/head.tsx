import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { openInMaps, toLatLng } from '@/core/position';
import { decimal, fmtDate, fmtDateTime, joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { amountsOf } from '../orderAmounts';
import { flowText, flowTone } from '../orderFlow';
import type { SalesOrder } from '../orderRecord';
import { fetchStockCheck } from '../orders';
import { isEnded, isField, isPortal } from './rules';
import { useBeside } from './useOrderCard';

export function OrderHead({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const { edited_at, edited_by_name } = order;
  return (
    <Panel>
      <Text style={kit.heading}>{order.customer_name || '—'}</Text>
      <Text style={kit.muted}>{joined(fmtDate(order.entry_date || order.created_at), order.location_name || '—')}</Text>
      <View style={kit.wrap}>
        <Pill label={flowText(order)} tone={flowTone(order)} />
        {isPortal(order) && <Pill label={t('mobile.sales2.src_portal')} tone="teal" />}
        {isField(order) && <Pill label={t('mobile.sales2.src_expeditor')} tone="green" />}
        {edited_at && <Pill label={t('mobile.sales2.edited')} tone="orange" />}
      </View>
      <Text style={s.total}>{amountsOf(order)(order.total)}</Text>
      {edited_at && (
        <Text style={kit.muted}>
          {t('mobile.sales2.edited_by', { name: edited_by_name ?? '', at: fmtDateTime(edited_at) })}
        </Text>
      )}
    </Panel>
  );
}

/** What the sale would take below zero, where the company sells into the minus. */
export function Shortages({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const asks = !order.completed_sale_id && !isEnded(order);
  const { data } = useBeside(order, asks ? () => fetchStockCheck(order.id) : null);
  const shortages = data?.allow_negative && !isPortal(order) ? (data.shortages ?? []) : [];
  if (shortages.length === 0) return null;
  return (
    <Panel fill="orange">
      {shortages.map(({ product_id, product, on_hand, qty, short }) => (
        <Text key={product_id} style={[kit.text, s.warning]}>
          {t('mobile.sales2.neg_warn', {
            name: product ?? '',
            have: decimal(numberOf(on_hand)),
            qty: decimal(numberOf(qty)),
            short: decimal(numberOf(short)),
          })}
        </Text>
      ))}
    </Panel>
  );
}

/** Who has sent the order from outside the office. */
export function SourceBanner({ order }: { order: SalesOrder }) {
  const { t } = useTranslation();
  const at = fmtDateTime(order.created_at);
  if (isPortal(order)) {
    return (
      <Panel fill="teal">
        <Text style={[kit.text, { color: TINT.teal.fg }]}>{joined(t('mobile.sales2.banner_portal'), at)}</Text>
        {order.notes && <Text style={kit.text}>{`${t('mobile.sales2.customer_note')}: “${order.notes}”`}</Text>}
      </Panel>
    );
  }
  if (!isField(order)) return null;
  const place = toLatLng(order.created_latitude, order.created_longitude);
  return (
    <Panel fill="green">
      <Text style={[kit.text, { color: TINT.green.fg }]}>
        {joined(t('mobile.sales2.banner_expeditor'), order.created_by_name || '—', at)}
      </Text>
      {place && (
        <Tap role="link" onPress={() => openInMaps(place)}>
          <Text style={kit.link}>{`📍 ${t('mobile.sales2.gps_map')}`}</Text>
        </Tap>
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  total: { ...fonts.displayMedium, fontSize: 26, color: colors.text, fontVariant: ['tabular-nums'] },
  warning: { color: colors.warning },
});
