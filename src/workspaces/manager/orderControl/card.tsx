import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { Track } from '@/ui/track';
import type { ReorderRow } from '../orderControl';
import { ContactButtons } from './contact';
import { ReorderPills } from './state';

/** Parts of a line that break only between each other. */
const whole = (...parts: Parameters<typeof joined>) =>
  joined(...parts.map((part) => (part || '').replace(/ /g, '\u00a0')));

/** One customer of the list. Who is late and not postponed can be called, or ordered for, at once. */
export function ReorderCard({ row, today }: { row: ReorderRow; today: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer_id: id, name, interval_days, avg_order_amount: average, debt } = row;
  const urgent = row.status === 'late' && !row.snoozed_until;
  const days = whole(
    !!interval_days && t('mobile.oc.interval_n', { count: interval_days }),
    `${t('mobile.oc.last')}: ${fmtDate(row.last_order_date)}`,
    row.expected_date && `${t('mobile.oc.expected')}: ${fmtDate(row.expected_date)}`,
  );
  const amounts = whole(
    !!average && `${t('mobile.oc.avg')}: ${money(average)}`,
    numberOf(debt) > 0 && `${t('mobile.oc.debt')}: ${money(debt)}`,
  );
  return (
    <View style={[kit.card, s.card, urgent && s.urgent]}>
      <Tap onPress={() => router.navigate({ pathname: '/order-control/[id]', params: { id } })} style={s.facts}>
        <View style={kit.row}>
          <View style={kit.fill}>
            <Text style={kit.title} numberOfLines={1}>
              {name}
            </Text>
            <Text style={kit.muted} numberOfLines={1}>
              {joined(row.shop_names[0], row.district, row.expeditor_name)}
            </Text>
          </View>
          <Icon name="chevron-right" size={22} color={colors.textMuted} />
        </View>
        <ReorderPills customer={row} today={today} alerts={row.alert_enabled} assigned={row.task_expeditor_name} />
        {!!interval_days && (
          <Track share={row.interval_progress ?? 0} color={urgent ? colors.danger : undefined} height={5} />
        )}
        <Text style={kit.muted}>{days}</Text>
        {amounts ? <Text style={kit.muted}>{amounts}</Text> : null}
      </Tap>
      {urgent && <ContactButtons customer={row} />}
    </View>
  );
}

const s = StyleSheet.create({
  card: { gap: 10, padding: 14 },
  urgent: { borderLeftWidth: 4, borderLeftColor: colors.danger, paddingLeft: 11 },
  facts: { gap: 8 },
});
