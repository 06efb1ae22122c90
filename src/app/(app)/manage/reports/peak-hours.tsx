import { useTranslation } from 'react-i18next';
import { joined, money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import type { Preset } from '@/workspaces/reports/days';
import { hourLabel } from '@/workspaces/reports/hours';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchPeakHours } from '@/workspaces/reports/sales';

const PRESETS: readonly Preset[] = ['today', '7d', 'this_month', 'last_month'];

/** When in the day the shops sell most. */
export default function PeakHours() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('this_month');
  const report = useReport(days, fetchPeakHours);
  const { data } = report;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} presets={PRESETS} />}>
      {data && (
        <>
          <Kpis>
            <Kpi
              label={t('mobile.rep3.peak_hour')}
              value={data.peak_hour === null ? NONE : hourLabel(data.peak_hour)}
              tone="purple"
            />
            <Kpi label={t('mobile.rep3.total_revenue')} value={money(data.total_revenue)} />
            <Kpi label={t('mobile.rep3.total_count')} value={String(data.total_count)} />
          </Kpis>
          <Rows
            title={t('mobile.rep3.by_hour')}
            rows={data.by_hour}
            bar={({ hour, count, revenue }) => ({
              label: joined(hourLabel(hour), t('mobile.rep3.n_sales', { count })),
              value: numberOf(revenue),
              text: money(revenue),
              highlight: hour === data.peak_hour,
            })}
          />
        </>
      )}
    </ReportPage>
  );
}
