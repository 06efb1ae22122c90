import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { Figure } from '@/ui/figure';
import { fmtDate, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { ReportSection } from '@/workspaces/accounting/reportSection';
import { fetchIncomeStatement } from '@/workspaces/accounting/reports';
import { finErr } from '@/workspaces/finance/errors';

export default function IncomeStatement() {
  const { t } = useTranslation();
  const [range, setRange] = useRange();
  const { from, to } = range;
  const { data, error, refreshing, reload } = useFresh(() => fetchIncomeStatement(from, to), {
    question: `${from} ${to}`,
    errorText: finErr,
  });
  const net = numberOf(data?.net_income);
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <DateRangeBar value={range} onChange={setRange} />
      {data ? (
        <>
          <Figure
            label={t('mobile.fin2.gl.net_income')}
            value={money(net)}
            size={24}
            color={net < 0 ? colors.danger : TINT.green.fg}
          />
          <ReportSection title={t('mobile.fin2.gl.revenue')} {...data.revenue} {...range} />
          <ReportSection title={t('mobile.fin2.gl.expense')} {...data.expense} {...range} />
          <Text style={kit.muted}>{`${fmtDate(data.date_from)} → ${fmtDate(data.date_to)}`}</Text>
        </>
      ) : (
        <PageState inline error={error} onRetry={reload} />
      )}
    </PageScroll>
  );
}
