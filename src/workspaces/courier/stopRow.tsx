import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { decimal, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts, type Tone } from '@/ui/theme';
import type { RouteStop } from './calls';
import { openNavigation } from './navigate';
import { PayPill } from './orderHead';
import { shareQaime } from './qaime';

const ENDED = ['delivered', 'returned', 'cancelled'];
export const isEnded = (stop: RouteStop) => ENDED.includes(stop.status);
export const pinColor = (stop: RouteStop) =>
  stop.status === 'delivered' ? '#1F9D55' : isEnded(stop) ? '#6B7280' : stop.stop === 1 ? '#DC2626' : '#2563EB';

/** One stop of the courier's day. */
export function StopRow({ stop, sending, onPress }: { stop: RouteStop; sending: boolean; onPress: Press }) {
  const { t } = useTranslation();
  const ended = isEnded(stop);
  const door = [
    stop.flat && `${t('delivery.flat')} ${stop.flat}`,
    stop.floor && `${t('delivery.floor')} ${stop.floor}`,
  ].filter(Boolean);
  const way =
    !ended && stop.leg_km != null
      ? t('mobile.route.leg', { km: decimal(stop.leg_km, 1), min: stop.leg_min ?? '?' })
      : !ended && stop.distance_km != null
        ? t('mobile.courier.km_min', { km: decimal(stop.distance_km, 1), min: stop.eta_minutes ?? '?' })
        : null;
  const facts = [
    stop.doc_no,
    stop.sales_order_doc_no && t('mobile.courier.so_doc', { doc: stop.sales_order_doc_no }),
    way,
    t('mobile.route.items', { count: stop.lines.length }),
    stop.time_window,
    stop.lines.map((line) => `${line.name} × ${Number(line.qty) || 0}`).join(', '),
  ];
  const due = numberOf(stop.amount_to_collect);
  return (
    <View style={[kit.card, s.card, ended && s.ended, !ended && stop.stop === 1 && s.next]}>
      <Tap
        name={[stop.stop, stop.customer_name ?? stop.doc_no].filter(Boolean).join('. ')}
        onPress={onPress}
        style={s.info}
      >
        <View style={s.line}>
          <View style={[s.badge, { backgroundColor: pinColor(stop) }]}>
            {ended ? (
              <Icon name={stop.status === 'delivered' ? 'check' : 'keyboard-return'} size={18} color="#FFFFFF" />
            ) : (
              <Text style={s.number}>{stop.stop ?? '•'}</Text>
            )}
          </View>
          <View style={s.texts}>
            <View style={kit.row}>
              <Text style={[kit.title, kit.fill]} numberOfLines={1}>
                {stop.customer_name ?? stop.doc_no}
              </Text>
              {!ended && due > 0 && <Text style={kit.amount}>{money(due)}</Text>}
            </View>
            <Text style={kit.text} numberOfLines={2}>
              {[stop.address, door.join(', ')].filter(Boolean).join(' · ')}
            </Text>
            <Text style={kit.muted} numberOfLines={1}>
              {facts.filter(Boolean).join(' · ')}
            </Text>
          </View>
        </View>
        <View style={kit.wrap}>
          <StatusLabel stop={stop} />
          {stop.urgent && <Pill label={t('delivery.urgent')} tone="red" />}
          <PayPill order={stop} />
          {sending && <Pill label={t('mobile.courier.sending')} tone="orange" />}
        </View>
      </Tap>
      {!ended && <StopActions stop={stop} />}
    </View>
  );
}

function StatusLabel({ stop }: { stop: RouteStop }) {
  const { t, i18n } = useTranslation();
  const tones: Record<string, Tone> = { returned: 'red', cancelled: 'red', delivered: 'green', on_the_way: 'blue' };
  const code = `mobile.route.reason_${stop.return_reason_code}`;
  const reason = i18n.exists(code) ? t(code as 'mobile.route.reason_other') : stop.return_reason;
  const label =
    stop.status === 'returned'
      ? [t('mobile.route.not_delivered'), reason].filter(Boolean).join(' · ')
      : t(`delivery.st_${stop.status}`);
  return <Pill label={label} tone={tones[stop.status] ?? 'grey'} />;
}

function StopActions({ stop }: { stop: RouteStop }) {
  const { t } = useTranslation();
  const phone = stop.customer_phone;
  return (
    <View style={kit.wrap}>
      {stop.sales_order_id && (
        <Button
          size="s"
          look="soft"
          icon="file-document-outline"
          label={t('mobile.route.qaime')}
          onPress={() => shareQaime(stop.id).catch((e) => tell(errorText(e, { none: 'mobile.route.qaime_offline' })))}
        />
      )}
      {phone && (
        <Button
          size="s"
          look="soft"
          tone="green"
          icon="phone-outline"
          label={t('delivery.call')}
          onPress={() => openLink(telUrl(phone))}
        />
      )}
      <Button
        size="s"
        look="soft"
        icon="navigation-variant-outline"
        label={t('mobile.route.nav')}
        onPress={() => openNavigation(stop.lat, stop.lng, stop.address)}
      />
    </View>
  );
}

const s = StyleSheet.create({
  card: { padding: 12, gap: 10 },
  info: { gap: 10 },
  ended: { opacity: 0.6 },
  next: { borderColor: colors.danger, borderWidth: 2, padding: 11 },
  line: { flexDirection: 'row', gap: 12 },
  badge: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  number: { ...fonts.bodyBold, fontSize: 15, color: '#FFFFFF' },
  texts: { flex: 1, gap: 2 },
});
