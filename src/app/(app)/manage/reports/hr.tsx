import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { averageSalary, fetchHrSummary } from '@/workspaces/reports/staff';

/** How many employees there are, and what they are paid and have had in advance. */
export default function HrReport() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchHrSummary);
  const { data } = report;
  const totals = data?.totals;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && totals && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.hr_active')} value={String(totals.active_employees)} />
            <Kpi label={t('mobile.rep3.hr_new_hires')} value={String(totals.new_hires)} tone="in" />
            <Kpi
              label={t('mobile.rep3.hr_commitment')}
              value={money(totals.monthly_commitment)}
              sub={t('mobile.rep3.hr_commitment_sub')}
            />
            <Kpi
              label={t('mobile.rep3.hr_payroll')}
              value={money(totals.payroll_total)}
              sub={t('mobile.rep3.hr_payroll_sub', { count: totals.payroll_count })}
              tone="out"
            />
            <Kpi
              label={t('mobile.rep3.hr_advances')}
              value={money(totals.advances_outstanding)}
              sub={t('mobile.rep3.hr_advances_sub', { count: totals.advances_open_count })}
              tone="out"
            />
            <Kpi
              label={t('mobile.rep3.hr_avg_salary')}
              value={money(averageSalary(totals))}
              sub={t('mobile.rep3.hr_avg_salary_sub')}
            />
          </Kpis>
          {data.daily_series.length > 1 && (
            <Rows
              title={t('mobile.rep3.chart_daily_payroll')}
              rows={data.daily_series}
              bar={({ date, payroll }) => ({ label: fmtDate(date), value: numberOf(payroll), text: money(payroll) })}
            />
          )}
          <Rows
            title={t('mobile.rep3.by_role')}
            rows={data.by_role}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.role_title}
                sub={t('mobile.rep3.n_employees', { count: one.employees })}
                value={money(one.monthly_commitment)}
                facts={[[t('mobile.rep3.hr_paid_in_window'), money(one.paid_in_window)]]}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.top_earners')}
            rows={data.top_earners}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name}
                sub={joined(one.role_title, t('mobile.rep3.n_payments', { count: one.payments_count }))}
                value={money(one.paid_in_window)}
                onPress={open('employee', one.employee_id)}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.hr_open_advances')}
            rows={data.open_advances}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name}
                sub={joined(
                  one.role_title,
                  fmtDate(one.advance_date),
                  one.account && codeText('accounts.', one.account),
                  one.note,
                )}
                value={money(one.outstanding)}
                tone="out"
                onPress={open('employee', one.employee_id)}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
