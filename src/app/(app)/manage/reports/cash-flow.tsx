import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { fetchCashFlow } from '@/workspaces/reports/money';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow, inkOf, moodOf } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

const sourceText = (source: string) => codeText('mobile.rep3.cash_source.', source);
const moodFor = (direction?: string | null) => (direction === 'in' ? 'in' : 'out');

/** The money that came in and went out, by day, account and source. */
export default function CashFlowReport() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchCashFlow);
  const { data } = report;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.cash_in')} value={money(data.totals.in)} tone="in" />
            <Kpi label={t('mobile.rep3.cash_out')} value={money(data.totals.out)} tone="out" />
            <Kpi
              wide
              label={t('mobile.rep3.cash_net')}
              value={money(data.totals.net)}
              tone={moodOf(numberOf(data.totals.net))}
            />
          </Kpis>
          {data.daily_series.length > 1 && (
            <Rows
              title={t('mobile.rep3.chart_daily_cash')}
              rows={data.daily_series}
              bar={(one) => ({
                label: `${fmtDate(one.date)} · +${money(one.in)} / −${money(one.out)}`,
                value: numberOf(one.net),
                text: money(one.net),
                color: inkOf(numberOf(one.net) >= 0 ? 'green' : 'red'),
              })}
            />
          )}
          <Rows
            title={t('mobile.rep3.by_account')}
            rows={data.by_account}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.account}
                value={money(one.net)}
                tone={moodOf(numberOf(one.net))}
                facts={[
                  [t('mobile.rep3.cash_in'), money(one.in)],
                  [t('mobile.rep3.cash_out'), money(one.out)],
                ]}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.by_source')}
            rows={data.by_source}
            row={(one, first) => (
              <FactRow
                first={first}
                title={sourceText(one.source)}
                sub={t('mobile.rep3.n_ops', { count: one.count })}
                value={money(one.amount)}
                tone={moodFor(one.direction)}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.cash_recent')}
            rows={data.recent}
            row={(one, first) => (
              <FactRow
                first={first}
                title={sourceText(one.source)}
                sub={joined(one.when && fmtDateTime(one.when), one.account, one.note)}
                value={`${one.direction === 'in' ? '+' : '−'}${money(one.amount)}`}
                tone={moodFor(one.direction)}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
