import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChoiceChips } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { LongPage, Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { ReportRow, Stat, StatGrid } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { MonthCard } from '@/workspaces/subs/contract/monthCard';
import { subsErr } from '@/workspaces/subs/errors';
import { fetchSubsReport, type ReportSheet, type SubsReport, subsReportXlsxPath } from '@/workspaces/subs/figures';

const PERIODS = ['3', '6', '12', '24'] as const;

/** How the monthly revenue has changed, which contracts end and which are not paid. */
export default function SubsReports() {
  const { t } = useTranslation();
  const router = useRouter();
  const [months, setMonths] = useState<(typeof PERIODS)[number]>('12');
  const load = async () => ({ months, report: await fetchSubsReport(months) });
  const { data, error, refreshing, reload } = useFresh(load, { watch: months, errorText: subsErr });
  const isOld = data !== null && data.months !== months;
  return (
    <View style={kit.page}>
      <View style={s.head}>
        <Text style={kit.muted}>{t('mgmt.subs.sub')}</Text>
        <ChoiceChips label={t('mgmt.subs.months')} options={PERIODS} selected={months} onSelect={setMonths} />
      </View>
      <View style={[kit.fill, isOld && s.old]}>
        <LongPage
          head={data && <Summary of={data.report} />}
          error={error}
          refreshing={refreshing}
          onRefresh={() => reload(true)}
        >
          {data &&
            blocksOf(data.report, months, t, (id) =>
              router.navigate({ pathname: '/subs/contracts/[id]', params: { id } }),
            )}
        </LongPage>
      </View>
    </View>
  );
}

function Summary({ of }: { of: SubsReport }) {
  const { t } = useTranslation();
  return (
    <StatGrid>
      <Stat label="MRR" value={money(of.mrr)} />
      <Stat label="ARR" value={money(of.arr)} />
      <Stat label={t('mgmt.subs.active')} value={String(of.active)} />
      <Stat label="ARPA" value={money(of.arpa)} />
      <Stat
        label={t('mgmt.subs.overdue')}
        value={String(of.overdue.length)}
        sub={money(of.overdue_total)}
        tint={of.overdue.length > 0 ? 'red' : undefined}
      />
    </StatGrid>
  );
}

type Translate = ReturnType<typeof useTranslation>['t'];

function blocksOf(report: SubsReport, months: string, t: Translate, open: (id: string) => void) {
  const { overdue, renewals, rows } = report;
  const most = Math.max(1, ...rows.map(({ end }) => numberOf(end)));
  const head = (kind: ReportSheet, title: string) => (
    <View key={kind} style={kit.row}>
      <View style={kit.fill}>
        <SectionLabel>{title}</SectionLabel>
      </View>
      <ExcelButton compact path={subsReportXlsxPath(months, kind)} name={`abune-${kind}`} />
    </View>
  );
  return [
    head('rows', t('mgmt.subs.movement')),
    rows.length === 0 && (
      <Text key="none" style={kit.muted}>
        {t('mgmt.no_data')}
      </Text>
    ),
    ...rows.map((month) => <MonthCard key={month.month} of={month} most={most} />),
    <Text key="note" style={kit.muted}>
      {t('mgmt.subs.note', { m: report.first_snapshot })}
    </Text>,
    head('renewals', t('mgmt.subs.renewals')),
    <Rows
      key="renewal rows"
      rows={renewals}
      row={({ id, doc_no, customer_name, end_date, auto_renew, days, mrr }, first) => (
        <ReportRow
          first={first}
          title={joined(doc_no, customer_name ?? '—')}
          sub={joined(
            `${t('mgmt.subs.ends')}: ${fmtDate(end_date)}${auto_renew ? ' ↻' : ''}`,
            `${t('mgmt.subs.days')}: ${days}`,
          )}
          value={money(mrr)}
          onPress={() => open(id)}
        />
      )}
    />,
    head('overdue', t('mgmt.subs.overdue_list')),
    <Rows
      key="overdue rows"
      rows={overdue}
      row={({ id, doc_no, customer_name, days, amount }, first) => (
        <ReportRow
          valueRed
          first={first}
          title={joined(doc_no, customer_name ?? '—')}
          sub={`${t('mgmt.subs.days_late')}: ${days}`}
          value={money(amount)}
          onPress={() => open(id)}
        />
      )}
    />,
  ];
}

const s = StyleSheet.create({
  head: { gap: 8, paddingHorizontal: 16, paddingTop: 8 },
  old: { opacity: 0.5 },
});
