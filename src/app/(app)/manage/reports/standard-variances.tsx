import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { costErr } from '@/workspaces/costing/format';
import { signed, VarianceCard, varianceInk } from '@/workspaces/reports/cost/cards';
import { fetchCostVariances } from '@/workspaces/reports/costing';
import { FromTo, useReportDays } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';

export default function StandardVariancesScreen() {
  const { t } = useTranslation();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'inventory.cost.view'));
  return may ? <Variances /> : <PageState error={t('mobile.inv2.no_permission')} />;
}

/** By how much purchases have differed from the standard price. */
function Variances() {
  const { t } = useTranslation();
  const [days, setDays] = useReportDays('this_month');
  const report = useFresh(() => fetchCostVariances(days), {
    question: JSON.stringify(days),
    focus: false,
    errorText: costErr,
  });
  const { data } = report;
  const total = sumMoney((data ?? []).map((one) => one.amount));
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <Text style={kit.muted}>{t('mobile.misc4.cr.variances_hint')}</Text>
          <FromTo value={days} onChange={setDays} />
        </>
      }
    >
      {data && (
        <>
          <Panel gap={2}>
            <Pair label={t('mobile.rep3.total')} value={`${signed(total)} ₼`} color={varianceInk(total)} bold="both" />
            <Text style={kit.muted}>{t('mobile.misc4.cr.variance_sign')}</Text>
          </Panel>
          {data.map((one, i) => (
            <VarianceCard key={i} of={one} />
          ))}
          {data.length === 0 && <Text style={kit.muted}>{t('mobile.inv2.cost.rep.empty')}</Text>}
        </>
      )}
    </ReportPage>
  );
}
