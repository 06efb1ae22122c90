import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { DayField } from '@/ui/dayField';
import { fmtDate, money } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { ReportSection } from '@/workspaces/accounting/reportSection';
import { fetchBalanceSheet } from '@/workspaces/accounting/reports';
import { finErr } from '@/workspaces/finance/errors';

export default function BalanceSheet() {
  const { t } = useTranslation();
  const now = useToday();
  const [picked, pick] = useState<string | null>(null); // null: today
  const day = picked ?? now;
  const { data, error, refreshing, reload } = useFresh(() => fetchBalanceSheet(day), {
    question: day,
    errorText: finErr,
  });
  const period = { from: `${day.slice(0, 4)}-01-01`, to: day };
  const off = numberOf(data?.check_difference);
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <DayField
        sheet
        label={t('mobile.fin2.gl.as_of')}
        value={day}
        after="2000-01-01"
        until="2099-12-31"
        onChange={pick}
      />
      {data ? (
        <>
          <Panel>
            <View style={kit.row}>
              <Text style={[kit.strong, kit.fill, { color: off === 0 ? TINT.green.fg : colors.danger }]}>
                {off === 0 ? `✓ ${t('mobile.fin2.gl.balanced')}` : t('mobile.fin2.gl.unbalanced', { diff: money(off) })}
              </Text>
              <Text style={kit.muted}>{fmtDate(data.as_of)}</Text>
            </View>
          </Panel>
          <ReportSection
            {...period}
            {...data.assets}
            title={t('mobile.fin2.gl.assets')}
            totalLabel={t('mobile.fin2.gl.assets_total')}
          />
          <ReportSection
            {...period}
            {...data.liabilities}
            title={t('mobile.fin2.gl.liabilities')}
            totalLabel={t('mobile.fin2.gl.liabilities_total')}
          />
          <ReportSection
            {...period}
            title={t('mobile.fin2.gl.equity')}
            totalLabel={t('mobile.fin2.gl.equity_total')}
            rows={data.equity.rows}
            total={sumMoney([data.equity.total, data.retained_earnings])}
            extra={{ label: t('mobile.fin2.gl.retained'), amount: data.retained_earnings }}
          />
        </>
      ) : (
        <PageState inline error={error} onRetry={reload} />
      )}
    </PageScroll>
  );
}
