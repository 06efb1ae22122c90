import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { decimal, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { hourLabel } from '@/workspaces/reports/hours';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { LocationPick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchBasket } from '@/workspaces/reports/sales';

/** How much is bought at once, by hour and place. */
export default function BasketAnalysis() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const [location_id, setLocation] = useState<string | null>(null);
  const report = useReport({ ...days, location_id }, fetchBasket);
  const { data } = report;
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <PeriodBar value={days} onChange={setDays} />
          <LocationPick value={location_id} onChange={setLocation} />
        </>
      }
    >
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.avg_basket')} value={money(data.totals.avg_basket_value)} />
            <Kpi label={t('mobile.rep3.avg_items')} value={decimal(data.totals.avg_items_per_basket, 1)} />
            <Kpi wide label={t('mobile.rep3.sales_count')} value={String(data.totals.total_sales_count)} />
          </Kpis>
          <Rows
            title={t('mobile.rep3.by_hour')}
            rows={data.by_hour}
            bar={({ hour, sales_count, avg_basket_value }) => ({
              label: joined(hourLabel(hour), t('mobile.rep3.n_sales', { count: sales_count })),
              value: numberOf(avg_basket_value),
              text: money(avg_basket_value),
            })}
          />
        </>
      )}
    </ReportPage>
  );
}
