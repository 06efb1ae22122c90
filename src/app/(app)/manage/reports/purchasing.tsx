import { useTranslation } from 'react-i18next';
import { fmtDate, fmtDateTime, joined, money, NONE, useStatusLabel } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { usePaged } from '@/ui/usePaged';
import { fetchOrdersMade } from '@/workspaces/purchasing/orders';
import { fetchPurchasingSummary } from '@/workspaces/reports/money';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { More } from '@/workspaces/reports/report/more';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

/** What was bought from whom, and the orders themselves. */
export default function PurchasingReport() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const statusText = useStatusLabel();
  const [days, setDays] = useReportDays('today');
  const report = useReport(days, fetchPurchasingSummary);
  const { data, asked, valid } = report;
  const orders = usePaged(valid ? (offset) => fetchOrdersMade(asked, offset) : null, JSON.stringify(asked));
  const totals = data?.totals;
  return (
    <ReportPage
      report={{
        error: data && report.error,
        refreshing: report.refreshing,
        reload: (pull) => Promise.all([report.reload(pull), orders.reload()]),
      }}
      filters={<PeriodBar value={days} onChange={setDays} />}
    >
      {data && totals ? (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.spend')} value={money(totals.spend)} tone="out" />
            <Kpi label={t('mobile.rep3.po_count')} value={String(totals.po_count)} />
            <Kpi label={t('mobile.rep3.receipts_count')} value={String(totals.receipts_count)} />
            <Kpi label={t('mobile.rep3.payments_total')} value={money(totals.payments_total)} tone="out" />
            <Kpi label={t('mobile.rep3.suppliers_used')} value={String(totals.suppliers_used_count)} />
            <Kpi
              label={t('mobile.rep3.open_po')}
              value={String(totals.open_po_count)}
              sub={t('mobile.rep3.open_po_sub')}
            />
          </Kpis>
          {data.daily_series.length > 1 && (
            <Rows
              title={t('mobile.rep3.chart_daily_spend')}
              rows={data.daily_series}
              bar={({ date, spend }) => ({ label: fmtDate(date), value: numberOf(spend), text: money(spend) })}
            />
          )}
          <Rows
            title={t('mobile.rep3.top_suppliers')}
            rows={data.by_supplier}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name || NONE}
                sub={t('mobile.rep3.n_receipts', { count: one.receipts_count })}
                value={money(one.spend)}
              />
            )}
          />
          <Rows
            title={t('mobile.rep3.by_status')}
            rows={data.by_status}
            row={(one, first) => (
              <FactRow first={first} title={statusText(one.status)} sub={String(one.count)} value={money(one.value)} />
            )}
          />
        </>
      ) : (
        <PageState inline error={report.error} onRetry={report.reload} />
      )}
      {orders.items ? (
        <Rows
          title={t('mobile.rep3.pos_in_window')}
          rows={orders.items}
          row={(order, first) => (
            <FactRow
              first={first}
              title={joined(order.doc_no || NONE, order.supplier_name || NONE)}
              sub={joined(
                fmtDateTime(order.created_at),
                statusText(order.status),
                order.expected_delivery_date &&
                  t('mobile.rep3.expected', { date: fmtDate(order.expected_delivery_date) }),
              )}
              value={money(order.total)}
              onPress={open('purchase_order', order.id)}
            />
          )}
          foot={<More of={orders} />}
        />
      ) : (
        <Panel title={t('mobile.rep3.pos_in_window')}>
          <PageState inline error={orders.error} onRetry={orders.reload} />
        </Panel>
      )}
    </ReportPage>
  );
}
