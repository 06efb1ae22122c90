import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChosenChip } from '@/ui/chipSet';
import { FieldLabel, ToggleRow } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Rows } from '@/ui/longPage';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { ProductSearch } from '@/workspaces/catalog/productSearch';
import type { Preset } from '@/workspaces/reports/days';
import { breakdownOf, type Line } from '@/workspaces/reports/profit/breakdown';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { inkOf, moodOf } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';
import { fetchPnl, fetchPnlDrill, type PnlMetric, type PnlOperation } from '@/workspaces/reports/sales';

/** A line of the breakdown; and below the open one its operations with their sum, or what stands there meanwhile. */
type Row = { line?: Line; operation?: PnlOperation; all?: readonly PnlOperation[]; waits?: true };

const PRESETS: readonly Preset[] = ['today', '7d', '30d', '90d'];

/** What was earned, and line by line what it is made of. */
export default function ProfitReport() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('today');
  const [product, setProduct] = useState<{ id: string; name: string } | null>(null);
  const [include_vat, setVat] = useState(true);
  const [open, setOpen] = useState<PnlMetric | null>(null);
  const report = useReport({ ...days, product_id: product?.id ?? null, include_vat }, fetchPnl);
  const { data, asked } = report;
  const operations = useFresh(open && (() => fetchPnlDrill(open, asked)), {
    question: `${open} ${JSON.stringify(asked)}`,
    focus: false,
  });
  /** Another question closes the line. */
  const ask = <T,>(change: (to: T) => void) => {
    return (to: T) => {
      setOpen(null);
      change(to);
    };
  };

  const withVat = asked.include_vat !== false;
  const inside: Row[] = operations.data
    ? [...operations.data.map((operation) => ({ operation })), { all: operations.data }]
    : [{ waits: true }];
  const rows = (data ? breakdownOf(data, withVat) : []).flatMap((line): Row[] => [
    { line },
    ...(line.metric && line.metric === open ? inside : []),
  ]);
  const rowOf = ({ line, operation, all }: Row) => {
    if (line) {
      const { key, text, tone, strong, metric } = line;
      return (
        <View style={!metric && !strong && s.inside}>
          <Pair
            label={codeText('mobile.rep3.row_', key)}
            value={text}
            color={inkOf(tone)}
            bold={strong ? 'both' : 'value'}
            open={metric && metric === open}
            onPress={metric && (() => setOpen(metric === open ? null : metric))}
          />
        </View>
      );
    }
    return (
      <View style={s.inside}>
        {operation ? (
          <InnerRow
            title={operation.label}
            sub={joined(fmtDate(operation.date), operation.detail)}
            value={money(operation.amount)}
          />
        ) : all ? (
          <Total operations={all} />
        ) : (
          <PageState inline error={operations.error} onRetry={operations.reload} />
        )}
      </View>
    );
  };
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <PeriodBar value={days} onChange={ask(setDays)} presets={PRESETS} />
          <FieldLabel>{t('mobile.rep3.product')}</FieldLabel>
          {product ? (
            <View style={s.chosen}>
              <ChosenChip
                label={product.name}
                name={t('mobile.rep3.product_remove')}
                onRemove={() => ask(setProduct)(null)}
              />
            </View>
          ) : (
            <ProductSearch onPick={({ id, name_az }) => ask(setProduct)({ id, name: name_az })} />
          )}
          <ToggleRow title={t('mobile.rep3.include_vat')} value={include_vat} onChange={ask(setVat)} />
        </>
      }
    >
      {data && (
        <>
          <Kpis>
            <Kpi
              label={t('mobile.rep3.turnover')}
              value={money(data.gross_sales)}
              sub={withVat ? t('mobile.rep3.turnover_sub') : undefined}
            />
            <Kpi
              label={t('mobile.rep3.net_revenue')}
              value={money(data.net_revenue)}
              sub={t(withVat ? 'mobile.rep3.net_revenue_sub' : 'mobile.rep3.net_revenue_sub_no_vat')}
              tone={moodOf(numberOf(data.net_revenue))}
            />
            {withVat && (
              <Kpi
                label={t('mobile.rep3.vat')}
                value={money(data.vat_total)}
                sub={t('mobile.rep3.vat_sub')}
                tone="out"
              />
            )}
            <Kpi
              label={t('mobile.rep3.gross_profit')}
              value={money(data.gross_profit)}
              sub={t('mobile.rep3.gross_profit_sub')}
              tone={moodOf(numberOf(data.gross_profit))}
            />
            <Kpi
              wide
              label={t('mobile.rep3.net_profit')}
              value={money(data.net_profit)}
              sub={t('mobile.rep3.net_profit_sub')}
              tone={moodOf(numberOf(data.net_profit))}
            />
          </Kpis>
          <Rows title={t('mobile.rep3.breakdown')} rows={rows} row={rowOf} />
        </>
      )}
    </ReportPage>
  );
}

function Total({ operations }: { operations: readonly PnlOperation[] }) {
  const { t } = useTranslation();
  if (operations.length === 0) return <Text style={[kit.muted, s.none]}>{t('mobile.rep3.no_ops')}</Text>;
  const total = sumMoney(operations.map(({ amount }) => amount));
  return <Pair label={t('mobile.rep3.total')} value={money(total)} bold="both" line="above" />;
}

const s = StyleSheet.create({
  chosen: { flexDirection: 'row' },
  inside: { paddingLeft: 30 }, // below the text of the line, not its mark
  none: { paddingVertical: 8 },
});
