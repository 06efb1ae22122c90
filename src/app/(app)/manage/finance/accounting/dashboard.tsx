import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { monthLabel } from '@/ui/days';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { fetchFinanceDashboard } from '@/workspaces/accounting/reports';
import { mobileRoute } from '@/workspaces/accounting/serverLinks';
import { nextDeadlines } from '@/workspaces/tax/deadlines';
import { fetchTaxCalendar, type TaxFiling } from '@/workspaces/tax/filings';

const TONES: Record<string, Tone> = { red: 'red', amber: 'orange', blue: 'blue' };
const AGES = ['#5B3FE5', '#8B76EE', '#F59E0B', '#D97706', '#92400E'];

/** For somebody whom the server does not show them: the page then says nothing of taxes. */
const NOT_SHOWN: TaxFiling[] = [];
const fetchDeadlines = async () => {
  try {
    return (await fetchTaxCalendar()).upcoming;
  } catch (e) {
    if (e instanceof ApiError && e.status === 403) return NOT_SHOWN;
    throw e;
  }
};

/** The state of one month: its key figures, what needs attention, the next taxes and the debts by age. */
export default function FinanceDashboard() {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const seesTaxes = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.view'));
  useHeader({ title: t('mobile.acc3.fd.title') });
  const { data, error, refreshing, reload } = useFresh(fetchFinanceDashboard);
  const taxes = useFresh(seesTaxes ? fetchDeadlines : null);
  if (!data) return <PageState error={error} onRetry={reload} />;

  const { kpis, exceptions, ar_aging: ages } = data;
  const open = (route: string) => () => router.navigate(route as Href);
  const month = `${data.year}-${String(data.month).padStart(2, '0')}`;
  const vat = numberOf(kpis.vat_payable);
  const tasks = exceptions.map((one) => ({ ...one, route: mobileRoute(one.link) }));
  const owed = sumMoney(ages.map(({ amount }) => amount));
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => Promise.all([reload(true), taxes.reload()])} error={error}>
      <Text style={kit.muted}>
        {t('mobile.acc3.fd.subtitle', { month: monthLabel(`${month}-01`, i18n.language), at: fmtDate(data.as_of) })}
      </Text>
      <Figures across={2} caps>
        <Figure
          label={t('mobile.acc3.fd.cash')}
          value={money(kpis.cash)}
          sub={t('mobile.acc3.fd.cash_hint')}
          onPress={open('/manage/finance/cash-book')}
        />
        <Figure
          label={t('mobile.acc3.fd.ar')}
          value={money(kpis.ar)}
          sub={t('mobile.acc3.fd.ar_hint', { amount: money(kpis.ar_over_60) })}
          onPress={open('/manage/finance/aging')}
        />
        <Figure
          label={t('mobile.acc3.fd.ap')}
          value={money(kpis.ap)}
          subLines={4}
          sub={t('mobile.acc3.fd.ap_hint2', { over: money(kpis.ap_overdue), soon: money(kpis.ap_due_7) })}
          onPress={open('/manage/finance/aging')}
        />
        <Figure
          label={t(vat < 0 ? 'mobile.acc3.fd.vat_refund' : 'mobile.acc3.fd.vat')}
          value={money(Math.abs(vat))}
          subLines={4}
          sub={t('mobile.acc3.fd.vat_hint', { out: money(kpis.vat_output), inp: money(kpis.vat_input) })}
          onPress={open(`/manage/finance/vat?period=${month}`)}
        />
        <Figure
          label={t('mobile.acc3.fd.close')}
          value={`${kpis.close_done} / ${kpis.close_total}`}
          sub={
            kpis.close_status === 'closed'
              ? t('mobile.acc3.fd.closed')
              : t('mobile.acc3.close.warnings', { count: numberOf(kpis.close_warnings) })
          }
          onPress={open(`/manage/finance/closing?period=${month}`)}
        />
      </Figures>
      <Panel title={joined(t('mobile.acc3.fd.attention'), String(tasks.length))} gap={0}>
        {tasks.length === 0 && <Text style={kit.muted}>{t('mobile.acc3.fd.all_clear')}</Text>}
        {tasks.map(({ kind, tone, count, amount, route }, i) => {
          const { fg, bg } = TINT[TONES[tone] ?? 'grey'];
          const name = codeText('mobile.acc3.fd.tag.', kind, kind.replaceAll('_', ' '));
          const values = {
            count,
            amount: money(amount),
            defaultValue: joined(String(count), amount ? money(amount) : null),
          };
          return (
            <Tap key={`${kind} ${i}`} onPress={route ? open(route) : undefined} style={[kit.divided, styles.task]}>
              <Text style={[kit.muted, styles.tag, { color: fg, backgroundColor: bg }]}>{name}</Text>
              <Text style={kit.text}>{textOf(`mobile.acc3.fd.exc.${kind}`, values)}</Text>
              {route && (
                <Text style={[kit.strong, { color: colors.primary }]}>
                  {codeText('mobile.acc3.fd.fix.', kind, t('mobile.acc3.fd.fix.default'))}
                </Text>
              )}
            </Tap>
          );
        })}
      </Panel>
      {seesTaxes && taxes.data !== NOT_SHOWN && <TaxDeadlines {...taxes} asOf={data.as_of} />}
      <Panel title={t('mobile.acc3.fd.aging')}>
        <View style={styles.bar}>
          {owed > 0 &&
            ages.map(({ label, amount }, i) => (
              <View
                key={label}
                style={{ flexGrow: Math.max(numberOf(amount), 0), backgroundColor: AGES[i % AGES.length] }}
              />
            ))}
        </View>
        {ages.map(({ label, amount }, i) => (
          <View key={label} style={kit.row}>
            <View style={[styles.dot, { backgroundColor: AGES[i % AGES.length] }]} />
            <Text style={[kit.text, kit.fill]}>{label === 'current' ? t('mobile.acc3.fd.current') : label}</Text>
            <Text style={kit.amount}>{money(amount)}</Text>
          </View>
        ))}
      </Panel>
      {tasks.some(({ route }) => !route) && <Notice tone="grey" text={t('mobile.acc3.ui.web_only_hint')} />}
    </PageScroll>
  );
}

type TaxProps = { data: TaxFiling[] | null; error: string | null; reload: () => Promise<void>; asOf: string };

function TaxDeadlines({ data, error, reload, asOf }: TaxProps) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Panel title={t('mobile.acc3.fd.tax_calendar')} gap={0}>
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.acc3.fd.no_deadlines')}</Text>}
      {nextDeadlines(data ?? [], asOf).map(({ due, late, tax_code, period, status }) => (
        <Tap
          key={`${tax_code} ${period} ${due}`}
          onPress={() => router.navigate('/manage/finance/tax')}
          style={[kit.divided, styles.line]}
        >
          <View style={kit.row}>
            <Text style={[kit.strong, kit.fill, late && { color: colors.danger }]}>{fmtDate(due)}</Text>
            <Text style={kit.muted}>{codeText('tax.status.', status)}</Text>
          </View>
          <Text style={kit.text}>{joined(codeText('tax.code.', tax_code), period)}</Text>
        </Tap>
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({
  task: { gap: 4, paddingVertical: 10 },
  tag: { alignSelf: 'flex-start', paddingHorizontal: 8, paddingVertical: 2, borderRadius: 8 },
  line: { gap: 3, paddingVertical: 9 },
  bar: { flexDirection: 'row', height: 12, borderRadius: 6, overflow: 'hidden', backgroundColor: colors.border },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
