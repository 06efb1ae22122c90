import { useTranslation } from 'react-i18next';
import { shareExcel } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { fmtDate, fmtDateTime, joined, money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Exports } from '@/workspaces/reports/report/exports';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { More } from '@/workspaces/reports/report/more';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { type DailyPnl, fetchPnl, fetchPosSummary, posSummaryExcel } from '@/workspaces/reports/sales';
import { fetchCompletedSales } from '@/workspaces/sales/sales';

const methodText = (method: string) => codeText('mobile.sales2.pm_', method);

/** What the tills have sold, by day, payment, cashier and product, and the sales themselves. */
export default function SalesReport() {
  const { t, i18n } = useTranslation();
  const open = useOpenDocument();
  const [days, setDays] = useReportDays('today');
  const pnl = useReport(days, fetchPnl);
  const summary = useReport(days, fetchPosSummary);
  const { asked, valid } = pnl;
  const sales = usePaged(valid ? (offset) => fetchCompletedSales(asked, offset) : null, JSON.stringify(asked));

  const { date_from, date_to } = days;
  const file = date_from === date_to ? date_from : `${date_from}_to_${date_to}`;
  const path = posSummaryExcel(days, i18n.language || 'az');
  useHeader({ headerRight: () => <Exports excel={() => shareExcel(path, `sales-report-${file}`)} /> });

  const figures = summary.data;
  const sold = (n: number) => t('mobile.rep3.n_sales', { count: n });
  const amount = (sold: { qty: string | number }) => `${t('mobile.rep3.qty')}: ${qty(sold.qty)}`;
  return (
    <ReportPage
      report={{
        error: pnl.data ? (pnl.error ?? (figures && summary.error)) : null,
        refreshing: pnl.refreshing,
        reload: (pull) => Promise.all([pnl.reload(pull), summary.reload(), sales.reload()]),
      }}
      filters={<PeriodBar value={days} onChange={setDays} />}
    >
      {pnl.data ? <Figures pnl={pnl.data} /> : <PageState inline error={pnl.error} onRetry={pnl.reload} />}
      {!figures && summary.error && <PageState inline error={summary.error} onRetry={summary.reload} />}
      {figures && (
        <>
          {figures.daily_series.length > 1 && (
            <Rows
              title={t('mobile.rep3.chart_daily_turnover')}
              rows={figures.daily_series}
              bar={({ date, turnover, sales_count }) => ({
                label: fmtDate(date),
                value: numberOf(turnover),
                text: joined(money(turnover), String(sales_count)),
              })}
            />
          )}
          <Rows
            title={t('mobile.rep3.by_method')}
            rows={figures.by_method ?? []}
            bar={({ method, sales_count, amount }) => ({
              label: joined(methodText(method), String(sales_count)),
              value: numberOf(amount),
              text: money(amount),
            })}
          />
          <Rows
            title={t('mobile.rep3.by_cashier')}
            rows={figures.by_cashier ?? []}
            row={({ phone, role, sales_count, turnover }, first) => (
              <FactRow
                first={first}
                title={joined(phone || NONE, codeText('mobile.users_form.type_', role))}
                sub={sold(sales_count)}
                value={money(turnover)}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.by_product')}
            rows={figures.by_product ?? []}
            row={(one, first) => (
              <FactRow first={first} title={one.name_az} sub={amount(one)} value={money(one.revenue)} />
            )}
          />
          <Rows
            title={t('mobile.rep3.by_category')}
            rows={figures.by_category ?? []}
            row={(one, first) => (
              <FactRow first={first} title={one.name} sub={amount(one)} value={money(one.revenue)} />
            )}
          />
          {figures.totals.discounts_total != null && (
            <Panel gap={2}>
              <Pair
                label={t('mobile.rep3.discounts_total')}
                value={money(figures.totals.discounts_total)}
                bold="value"
              />
              {figures.credit && (
                <Pair
                  label={t('mobile.rep3.credit_sales')}
                  value={joined(money(figures.credit.amount), String(figures.credit.sales_count))}
                  bold="value"
                />
              )}
            </Panel>
          )}
        </>
      )}
      {sales.items ? (
        <Rows
          title={t('mobile.rep3.transactions')}
          rows={sales.items}
          row={(sale, first) => (
            <FactRow
              first={first}
              title={sale.doc_no || NONE}
              sub={joined(
                fmtDateTime(sale.server_ts),
                sale.customer_name,
                sale.cashier_name,
                sale.payment_method && methodText(sale.payment_method),
              )}
              value={money(sale.grand_total)}
              onPress={open('sale', sale.id)}
            />
          )}
          foot={<More of={sales} />}
        />
      ) : (
        <Panel title={t('mobile.rep3.transactions')}>
          <PageState inline error={sales.error} onRetry={sales.reload} />
        </Panel>
      )}
    </ReportPage>
  );
}

function Figures({ pnl }: { pnl: DailyPnl }) {
  const { t } = useTranslation();
  const { sales_count, gross_sales } = pnl;
  return (
    <Kpis>
      <Kpi
        wide
        label={t('mobile.rep3.net_revenue')}
        value={money(pnl.net_revenue)}
        sub={t('mobile.rep3.net_revenue_sub')}
        tone="in"
      />
      <Kpi label={t('mobile.rep3.sales_count')} value={String(sales_count)} />
      <Kpi
        label={t('mobile.rep3.avg_ticket')}
        value={money(sales_count > 0 ? numberOf(gross_sales) / sales_count : 0)}
        sub={t('mobile.rep3.avg_ticket_sub')}
      />
      <Kpi label={t('mobile.rep3.gross_sales')} value={money(gross_sales)} sub={t('mobile.rep3.gross_sales_sub')} />
      <Kpi label={t('mobile.rep3.vat_total')} value={money(pnl.vat_total)} />
      <Kpi label={t('mobile.rep3.returns_total')} value={money(pnl.returns_total)} tone="out" />
    </Kpis>
  );
}
