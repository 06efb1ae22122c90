import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { DateRangeBar } from '@/ui/dateRangeBar';
import type { Range } from '@/ui/days';
import { ExcelSquare } from '@/ui/excelSquare';
import { Figure, Figures } from '@/ui/figure';
import { FieldLabel } from '@/ui/form';
import { fmtDate, inCurrency, joined, money } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { periodRange } from '@/ui/periods';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { diffText, lossText } from '@/workspaces/accounting/fx/items';
import {
  type FxDifference,
  type FxDifferences,
  type FxDiffFilter,
  fetchFxDifferences,
  fxDiffExportPath,
} from '@/workspaces/accounting/revaluation';
import { FX_CURRENCIES, fmtRate } from '@/workspaces/finance/rates';

const CURRENCIES = FX_CURRENCIES.filter((code) => code !== 'AZN');
const SIDES = ['customer', 'supplier'] as const;

/** What the rates have brought and cost in a period. */
export default function FxDifferencesScreen() {
  const { t } = useTranslation();
  const now = useToday();
  const [picked, setPicked] = useState<Range | null>(null); // null: this month until today
  const [currency, setCurrency] = useState<string | null>(null);
  const [side, setSide] = useState<FxDiffFilter['side']>(null);
  const range = picked ?? periodRange('month', now);
  const filter: FxDiffFilter = { date_from: range.from, date_to: range.to, currency, side };
  const { data, error, refreshing, reload } = useFresh(() => fetchFxDifferences(filter), {
    question: JSON.stringify(filter),
  });
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={fxDiffExportPath(filter)} name={`mezenne-ferqi-${range.from}-${range.to}`} />
      </HeaderActions>
    ),
  });
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => `${row.kind} ${row.id}`}
      row={(row) => <DifferenceCard row={row} />}
      head={
        <>
          <DateRangeBar value={range} onChange={setPicked} />
          <FieldLabel>{t('mobile.fin2.fx.currency')}</FieldLabel>
          <ChipSet
            options={[null, ...CURRENCIES]}
            value={currency}
            onChange={(code) => setCurrency(code === currency ? null : code)}
            labelOf={(code) => code ?? t('mobile.fin2.all')}
            look="tint"
          />
          <ChipSet
            options={[null, ...SIDES]}
            value={side}
            onChange={(one) => setSide(one === side ? null : one)}
            labelOf={(one) => (one ? t(`mobile.fin2.fx.side_${one}`) : t('mobile.fin2.all'))}
            look="tint"
          />
          {data && <Totals report={data} />}
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.fin2.fx.no_diffs')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Totals({ report }: { report: FxDifferences }) {
  const { t } = useTranslation();
  const currencies = Object.entries(report.by_currency);
  return (
    <>
      <Figures across={2}>
        {(['realized', 'unrealized'] as const).flatMap((kind) => [
          <Figure
            key={`${kind} gain`}
            label={t(`mobile.fin2.fx.${kind}_gain`)}
            value={diffText(report[`${kind}_gain`]).text}
            color={TINT.green.fg}
          />,
          <Figure
            key={`${kind} loss`}
            label={t(`mobile.fin2.fx.${kind}_loss`)}
            value={lossText(report[`${kind}_loss`]).text}
            color={TINT.red.fg}
          />,
        ])}
      </Figures>
      {currencies.length > 0 && (
        <Text style={kit.muted}>
          {`${t('mobile.fin2.fx.by_currency')}: ${joined(...currencies.map(([code, sum]) => `${code} ${money(sum)}`))}`}
        </Text>
      )}
    </>
  );
}

function DifferenceCard({ row }: { row: FxDifference }) {
  const { t } = useTranslation();
  const { kind, date, side, party_name, debt_doc_no, money_doc_no, amount_fc, currency_code, doc_rate, rate } = row;
  const diff = diffText(row.diff_azn);
  return (
    <Panel
      title={party_name || '—'}
      right={<Text style={[kit.amount, { color: diff.color }]}>{diff.text}</Text>}
      gap={4}
    >
      <Text style={kit.muted}>
        {joined(fmtDate(date), t(`mobile.fin2.fx.kind_${kind}`), t(`mobile.fin2.fx.side_${side}`))}
      </Text>
      <Pair label={t('mobile.fin2.fx.col_doc')} value={debt_doc_no} none="—" />
      <Pair label={t('mobile.fin2.fx.col_money')} value={money_doc_no} none="hide" />
      <Pair label={t('mobile.fin2.fx.col_amount_fc')} value={inCurrency(amount_fc, currency_code)} />
      {numberOf(doc_rate) !== 0 && <Pair label={t('mobile.fin2.fx.col_doc_rate')} value={fmtRate(doc_rate)} />}
      <Pair label={t('mobile.fin2.fx.col_rate')} value={fmtRate(rate)} />
    </Panel>
  );
}
