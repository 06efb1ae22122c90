import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchReturnsByProduct } from '@/workspaces/reports/sales';

/** Which products come back. */
export default function ReturnsByProduct() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchReturnsByProduct);
  const { data } = report;
  return (
    <ReportPage report={report} filters={<PeriodBar value={days} onChange={setDays} />}>
      {data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.return_count')} value={String(data.totals.return_count)} tone="out" />
            <Kpi label={t('mobile.rep3.return_qty')} value={qty(data.totals.return_qty)} />
            <Kpi wide label={t('mobile.rep3.return_amount')} value={money(data.totals.return_amount)} tone="out" />
          </Kpis>
          <Rows
            title={t('mobile.rep3.r.returns')}
            rows={data.rows}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={one.barcode ?? undefined}
                value={money(one.return_amount)}
                facts={[
                  [t('mobile.rep3.return_count'), String(one.return_count)],
                  [t('mobile.rep3.return_qty'), qty(one.return_qty)],
                ]}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
