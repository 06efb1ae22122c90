import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { Timeline } from '@/ui/timeline';
import { Track } from '@/ui/track';
import type { ReorderCustomer, ReorderTask } from '../orderControl';
import { useAlertLogText } from './rules';
import { ReorderPills } from './state';

const DASH = '–';

/** What a manager has asked an agent to do; `told` when the user was notified of just this. */
export function TaskCard({ task, told }: { task: ReorderTask; told: boolean }) {
  const { t } = useTranslation();
  const { note, created_by_name, created_at, expeditor_name, opened_at } = task;
  return (
    <Panel fill="blue" style={told && s.told}>
      <View style={s.head}>
        <Icon name="clipboard-account-outline" size={22} color={TINT.blue.fg} />
        <Text style={[kit.title, { color: TINT.blue.fg }]} accessibilityRole="header">
          {t('mobile.oc.task_title')}
        </Text>
      </View>
      <Text style={kit.text}>{note || t('mobile.oc.task_no_note')}</Text>
      <Text style={kit.muted}>
        {joined(
          created_by_name,
          fmtDateTime(created_at),
          expeditor_name && t('mobile.oc.task_to', { name: expeditor_name }),
        )}
      </Text>
      <Text style={kit.muted}>
        {opened_at ? t('mobile.oc.task_opened', { date: fmtDateTime(opened_at) }) : t('mobile.oc.task_not_opened')}
      </Text>
    </Panel>
  );
}

/** Where the customer stands, and how that comes about. */
export function StatusCard({ customer }: { customer: ReorderCustomer }) {
  const { t } = useTranslation();
  const { settings, status, explain } = customer;
  const late = status === 'late';
  const { last_order_date: last, interval_days: n, expected_date: expected } = explain;
  const why = () => {
    if (!last) return t('mobile.oc.explain_no_order');
    if (!n || !expected) return t('mobile.oc.explain_no_interval');
    const days = (count: number | null) => t('custreorder.days', { count: count ?? 0 });
    const facts = {
      last: fmtDate(last),
      since: days(explain.days_since_last),
      n: days(n),
      expected: fmtDate(expected),
      grace: days(explain.tolerance_days),
    };
    return late
      ? t('mobile.oc.explain_late', { ...facts, late: days(explain.days_late) })
      : t('mobile.oc.explain_wait', facts);
  };
  return (
    <Panel gap={10}>
      <View>
        <Text style={s.name} accessibilityRole="header">
          {customer.name}
        </Text>
        <Text style={kit.muted}>{joined(customer.customer_no, customer.district, customer.expeditor_name)}</Text>
      </View>
      <ReorderPills customer={customer} today={customer.today} alerts={settings.alert_enabled} />
      {!!settings.interval_days && (
        <Track share={customer.interval_progress ?? 0} color={late ? colors.danger : undefined} />
      )}
      <Text style={[kit.text, s.why, { backgroundColor: TINT[late ? 'red' : 'purple'].bg }]}>{why()}</Text>
    </Panel>
  );
}

export function ReorderFigures({ customer }: { customer: ReorderCustomer }) {
  const { t } = useTranslation();
  const { settings, suggested_interval, avg_order_amount, debt } = customer;
  const days = (count: number | null) => (count ? t('custreorder.days', { count }) : DASH);
  const source = settings.interval_source;
  return (
    <Figures across={2}>
      <Figure
        valueFirst
        label={t('mobile.oc.interval')}
        value={days(settings.interval_days)}
        sub={source ? t(`custreorder.src_${source}`) : undefined}
      />
      <Figure valueFirst label={t('mobile.oc.suggestion')} value={days(suggested_interval)} />
      <Figure
        valueFirst
        label={t('mobile.oc.avg')}
        value={numberOf(avg_order_amount) ? money(avg_order_amount) : DASH}
      />
      <Figure
        valueFirst
        label={t('mobile.oc.debt')}
        value={money(debt)}
        color={numberOf(debt) > 0 ? colors.danger : undefined}
      />
    </Figures>
  );
}

/** The days between orders, as small plates. */
export function Gaps({ gaps }: { gaps: readonly number[] }) {
  const { t } = useTranslation();
  if (gaps.length === 0) return null;
  return (
    <View style={kit.wrap}>
      {gaps.map((count, i) => (
        <Text key={i} style={s.gap}>
          {t('custreorder.days', { count })}
        </Text>
      ))}
    </View>
  );
}

export function OrderHistory({ customer }: { customer: ReorderCustomer }) {
  const { t } = useTranslation();
  const { gaps, suggested_interval, order_dates } = customer;
  return (
    <Panel title={t('mobile.oc.gaps')}>
      <Gaps gaps={gaps} />
      {!suggested_interval && <Text style={kit.muted}>{t('mobile.oc.no_gaps')}</Text>}
      {order_dates.length > 0 && (
        <Text style={kit.muted}>
          {t('custreorder.history')}: {order_dates.map(fmtDate).join(', ')}
        </Text>
      )}
    </Panel>
  );
}

export function AlertHistory({ log }: { log: ReorderCustomer['alert_log'] }) {
  const { t } = useTranslation();
  const inWords = useAlertLogText();
  const steps = log.map((entry) => {
    const { icon, title, detail } = inWords(entry);
    return { icon, text: title, sub: detail, end: fmtDateTime(entry.sent_at) };
  });
  return (
    <Panel title={t('mobile.oc.history')} gap={12}>
      {steps.length > 0 ? <Timeline steps={steps} /> : <Text style={kit.muted}>{t('mobile.oc.no_history')}</Text>}
    </Panel>
  );
}

const s = StyleSheet.create({
  told: { borderWidth: 2, borderColor: TINT.blue.fg },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { ...fonts.display, fontSize: 21, color: colors.text },
  why: { overflow: 'hidden', padding: 12, borderRadius: 12 },
  gap: {
    ...fonts.bodyMedium,
    overflow: 'hidden',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 10,
    fontSize: 14,
    color: colors.text,
    backgroundColor: colors.chip,
  },
});
