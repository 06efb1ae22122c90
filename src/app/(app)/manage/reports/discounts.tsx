import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchDiscounts } from '@/workspaces/reports/sales';

/** Which cashiers grant how much discount. */
export default function DiscountsReport() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchDiscounts);
  const { data } = report;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.total_discount')} value={money(data.totals.total_discount)} tone="out" />
            <Kpi label={t('mobile.rep3.discount_count')} value={String(data.totals.discount_count)} />
            <Kpi wide label={t('mobile.rep3.total_sales')} value={money(data.totals.total_sales)} />
          </Kpis>
          <Rows
            title={t('mobile.rep3.by_cashier')}
            rows={data.by_cashier}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.cashier_name}
                value={money(one.discount_amount)}
                tone="out"
                facts={[
                  [t('mobile.rep3.sales_count'), String(one.sales_count)],
                  [t('mobile.rep3.total_sales'), money(one.total_sales)],
                  [t('mobile.rep3.pct_of_sales'), `${numberOf(one.discount_pct_of_sales).toFixed(1)}%`],
                ]}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
