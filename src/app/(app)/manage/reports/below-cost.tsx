import { useTranslation } from 'react-i18next';
import { fmtDate, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchBelowCost } from '@/workspaces/reports/sales';

/** What was sold for less than it had cost. */
export default function BelowCost() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchBelowCost);
  const { data } = report;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.loss_count')} value={String(data.totals.loss_count)} tone="out" />
            <Kpi label={t('mobile.rep3.total_loss')} value={money(data.totals.total_loss)} tone="out" />
          </Kpis>
          <Rows
            title={t('mobile.rep3.r.below_cost')}
            rows={data.rows}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={joined(fmtDate(one.sale_date), one.cashier_name)}
                value={money(one.total_loss)}
                tone="out"
                facts={[
                  [t('mobile.rep3.qty'), qty(one.qty)],
                  [t('mobile.rep3.sale_price'), money(one.sale_price)],
                  [t('mobile.rep3.cost_price'), money(one.cost_price)],
                  [t('mobile.rep3.loss_per_unit'), money(one.loss_per_unit)],
                ]}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
