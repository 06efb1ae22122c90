import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { PDF, shareDownload, shareExcel } from '@/core/files';
import { money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { PageState } from '@/ui/pageState';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { CustomerStorePicker, EMPTY_SELECTION } from '@/workspaces/customers/customerStorePicker';
import { fetchAssignExpeditors } from '@/workspaces/customers/customers';
import { DebtPanel, SalesFigures } from '@/workspaces/reports/month/figures';
import {
  DEPOSIT_STEPS,
  fetchMonthEnd,
  monthEndFile,
  SALE_SOURCES,
  type SaleSource,
} from '@/workspaces/reports/monthEnd';
import { Exports } from '@/workspaces/reports/report/exports';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

/** What a month has come to: the goods on deposit, sales, profit and debts, by agent and customer. */
export default function MonthEndReport() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('this_month');
  const [expeditor_user_id, setExpeditor] = useState<string | null>(null);
  const [source, setSource] = useState<SaleSource | null>(null);
  const [selection, setSelection] = useState(EMPTY_SELECTION);
  const expeditors = useFresh(fetchAssignExpeditors);
  const report = useReport(
    {
      ...days,
      expeditor_user_id,
      source,
      customer_id: selection.customer?.id ?? null,
      store_id: selection.store?.id ?? null,
    },
    fetchMonthEnd,
  );
  const { data, asked, valid } = report;

  const [preparing, setPreparing] = useState(false);
  const prepare = (share: () => Promise<void>) => async () => {
    setPreparing(true);
    await share().finally(() => setPreparing(false));
  };
  const file = `month-end-${asked.date_from}_${asked.date_to}`;
  useHeader({
    headerRight: valid
      ? () => (
          <Exports
            excel={prepare(() => shareExcel(monthEndFile(asked, 'xlsx'), file))}
            pdf={prepare(() => shareDownload(monthEndFile(asked, 'pdf'), `${file}.pdf`, PDF))}
          />
        )
      : undefined,
  });

  // The figures of the sources are a filter too: they stay while the next answer is awaited, so that it can be taken back.
  const [bySource, setBySource] = useState(false);
  if (data && Boolean(data.sales_by_source) !== bySource) setBySource(!bySource);
  const narrowed = asked.customer_id || asked.store_id || asked.expeditor_user_id;
  return (
    <ReportPage
      report={{
        error: data && report.error,
        refreshing: report.refreshing,
        reload: (pull) => Promise.all([report.reload(pull), expeditors.reload()]),
      }}
      filters={
        <>
          <PeriodBar value={days} onChange={setDays} presets={['this_month', 'last_month']} />
          {!!expeditors.data?.length && (
            <Pick
              label={t('mobile.rep3.expeditor')}
              options={expeditors.data.map(({ id, name, phone }) => ({ id, label: name || phone || NONE }))}
              value={expeditor_user_id}
              onChange={setExpeditor}
            />
          )}
          <CustomerStorePicker value={selection} onChange={setSelection} />
          {preparing && <Text style={kit.muted}>{t('mobile.rep3.exporting')}</Text>}
        </>
      }
    >
      {data && narrowed && data.customers.length === 0 && (
        <Text style={kit.muted}>{t('mobile.rep3.me_no_selection')}</Text>
      )}
      {data?.summary && (
        <Kpis>
          <Kpi wide label={t('mobile.rep3.me_total_deposit')} value={money(data.summary.deposit_value)} />
          <Kpi
            wide
            label={t('mobile.rep3.me_total_sold')}
            value={money(data.summary.sold)}
            sub={t('mobile.rep3.me_pending_sub', {
              v: money(data.summary.approved_pending),
              n: data.summary.approved_pending_count,
            })}
            tone="in"
          />
          <Kpi wide label={t('mobile.rep3.me_total_debt')} value={money(data.summary.debt)} tone="out" />
        </Kpis>
      )}
      {bySource && <SectionLabel>{t('mobile.rep3.me_by_source')}</SectionLabel>}
      {bySource && (
        <Kpis>
          {SALE_SOURCES.map((one) => {
            const sold = data?.sales_by_source?.[one];
            return (
              <Kpi
                key={one}
                label={t(`mobile.rep3.src.${one}`)}
                value={sold ? money(sold.net) : '…'}
                sub={sold && t('mobile.rep3.n_orders', { count: sold.count })}
                active={source === one}
                onPress={() => setSource(source === one ? null : one)}
              />
            );
          })}
        </Kpis>
      )}
      {data ? (
        <>
          <SectionLabel>{t('mobile.rep3.me_sales_profit')}</SectionLabel>
          <SalesFigures of={data} />
          <Rows
            title={t('mobile.rep3.me_deposit')}
            rows={DEPOSIT_STEPS}
            row={(step, first) => {
              const { value, qty: amount, value_cost } = data.deposit[step];
              return (
                <FactRow
                  first={first}
                  title={t(`mobile.rep3.dep.${step}`)}
                  value={money(value)}
                  facts={[
                    [t('mobile.rep3.qty'), qty(amount)],
                    value_cost != null && [t('mobile.rep3.cost_value'), money(value_cost)],
                  ]}
                />
              );
            }}
            foot={<Text style={kit.muted}>{t('mobile.rep3.me_deposit_note')}</Text>}
          />
          <DebtPanel of={data.receivables} />
          {data.expeditors.length > 0 && (
            <Rows
              title={t('mobile.rep3.by_expeditor')}
              rows={data.expeditors}
              row={(one, first) => (
                <FactRow
                  first={first}
                  title={one.expeditor_name || t('mobile.rep3.unassigned')}
                  sub={t('mobile.rep3.n_customers', { count: one.customers })}
                  value={money(one.net_sales)}
                  facts={[[t('mobile.rep3.collections'), money(one.collections)]]}
                />
              )}
            />
          )}
          <Rows
            title={t('mobile.rep3.by_customer')}
            rows={data.customers}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.customer_name || NONE}
                sub={one.expeditor_name ?? undefined}
                value={money(one.net_sales)}
                facts={[
                  [t('mobile.rep3.gross_profit'), money(one.gross_profit)],
                  [t('mobile.rep3.collections'), money(one.collections)],
                  [t('mobile.rep3.debt_closing'), money(one.debt_closing)],
                  [t('mobile.rep3.deposit_qty'), qty(one.deposit_closing_qty)],
                  [t('mobile.rep3.deposit_value'), money(one.deposit_closing_value ?? 0)],
                ]}
              />
            )}
            empty={t('mobile.rep3.me_no_rows')}
          />
        </>
      ) : (
        <PageState inline error={report.error} onRetry={report.reload} />
      )}
    </ReportPage>
  );
}
