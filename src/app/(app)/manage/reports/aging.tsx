import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDateTime, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchPartyAging, PARTY_BUCKET_TEXT, PARTY_BUCKETS } from '@/workspaces/reports/aging';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

const LATE = ['d61_90', 'd90_plus'];

/** How old the debts of customers are, or those to vendors. */
export default function AnalyticsAging() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const kind = useParams().kind === 'ap' ? 'ap' : 'ar';
  useHeader({ title: t(`mobile.rep3.r.${kind}_aging`) });
  const report = useReport({ kind } as const, ({ kind }) => fetchPartyAging(kind));
  const { data } = report;
  return (
    <ReportPage report={report}>
      {data && (
        <>
          <Kpis>
            <Kpi wide label={t('mobile.rep3.grand_total')} value={money(data.grand_total)} />
            {PARTY_BUCKETS.map((bucket) => {
              const amount = data.totals[bucket] ?? 0;
              return (
                <Kpi
                  key={bucket}
                  label={t('mobile.rep3.days_bucket', { b: PARTY_BUCKET_TEXT[bucket] })}
                  value={money(amount)}
                  tone={LATE.includes(bucket) && numberOf(amount) > 0 ? 'out' : null}
                />
              );
            })}
          </Kpis>
          <Rows
            title={t(kind === 'ar' ? 'mobile.rep3.customer' : 'mobile.rep3.supplier')}
            rows={data.rows}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.party_name}
                sub={one.party_doc_no ?? undefined}
                value={money(one.total)}
                facts={PARTY_BUCKETS.map(
                  (bucket) =>
                    numberOf(one.buckets[bucket]) > 0 && [PARTY_BUCKET_TEXT[bucket], money(one.buckets[bucket])],
                )}
                onPress={kind === 'ar' ? open('customer', one.party_id) : undefined}
              />
            )}
          />
          <Text style={kit.muted}>{t('mobile.rep3.as_of', { date: fmtDateTime(data.as_of) })}</Text>
        </>
      )}
    </ReportPage>
  );
}
