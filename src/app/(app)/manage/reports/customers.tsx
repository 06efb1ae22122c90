import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { Pill } from '@/ui/rows';
import { fetchCustomersSummary } from '@/workspaces/reports/customers';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

/** How many customers there were, who bought most and who owes most. */
export default function CustomersReport() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchCustomersSummary);
  const { data } = report;
  const totals = data?.totals;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && totals && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.cust_active')} value={String(totals.active_customers)} />
            <Kpi label={t('mobile.rep3.cust_new')} value={String(totals.new_customers)} tone="in" />
            <Kpi
              label={t('mobile.rep3.cust_revenue')}
              value={money(totals.revenue)}
              sub={t('mobile.rep3.cust_revenue_sub')}
              tone="in"
            />
            <Kpi label={t('mobile.rep3.cust_avg_revenue')} value={money(totals.avg_revenue)} />
            <Kpi
              label={t('mobile.rep3.cust_ar')}
              value={money(totals.ar_open_total)}
              sub={t('mobile.rep3.cust_ar_sub', { count: totals.ar_open_count })}
              tone="out"
            />
            <Kpi label={t('mobile.rep3.cust_birthdays')} value={String(totals.birthdays_count)} />
          </Kpis>
          {data.daily_series.length > 1 && (
            <Rows
              title={t('mobile.rep3.chart_daily_new')}
              rows={data.daily_series}
              bar={({ date, new_customers }) => ({
                label: fmtDate(date),
                value: new_customers,
                text: String(new_customers),
              })}
            />
          )}
          <Rows
            title={t('mobile.rep3.tier_mix')}
            rows={data.by_tier}
            bar={({ tier, count }) => ({
              label: tier ? codeText('mobile.cust3.list.tier_', tier) : NONE,
              value: count,
              text: String(count),
            })}
          />
          <Rows
            title={t('mobile.rep3.top_customers')}
            rows={data.top_customers}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name || one.phone || NONE}
                sub={t('mobile.rep3.n_sales', { count: one.sales_count })}
                value={money(one.spend)}
                onPress={open('customer', one.customer_id)}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.top_ar')}
            rows={data.top_ar}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name || one.phone || NONE}
                sub={t('mobile.rep3.n_open', { count: one.open_receivables })}
                badge={<Pill label="!" tone="red" />}
                value={money(one.outstanding)}
                tone="out"
                onPress={open('customer', one.customer_id)}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
