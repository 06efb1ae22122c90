import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { LongPage, Rows } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { ReportRow } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { crmErr } from '@/workspaces/crm/errors';
import { type AdSpend, fetchAdSpend } from '@/workspaces/crm/reports';

/** What advertising has cost in a year: as finance has booked it, and as it was once entered by hand. */
export default function AdSpendScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const thisYear = Number(useToday().slice(0, 4));
  const [picked, pick] = useState<number | null>(null);
  const year = picked ?? thisYear;
  const load = () => fetchAdSpend({ from: `${year}-01-01`, to: `${year}-12-31` });
  const answer = useFresh(load, { question: String(year), focus: false, errorText: crmErr });
  const { data: spend, error, refreshing, reload } = answer;
  return (
    <LongPage
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <Notice tone="orange" text={t('mobile.crm2.spend3.retired')}>
            <Tap role="link" onPress={() => router.navigate('/crm/campaigns')}>
              <Text style={kit.link}>{`${t('mobile.crm2.spend3.to_campaigns')} ›`}</Text>
            </Tap>
          </Notice>
          <StepBar label={String(year)} names={[String(year - 1), String(year + 1)]} onStep={(by) => pick(year + by)} />
        </>
      }
    >
      {spend && [
        <SectionLabel key="typed">
          {joined(t('mgmt.spend.list'), money(spend.manual_total ?? spend.total))}
        </SectionLabel>,
        <Rows key="typed rows" rows={spend.rows} row={(one, first) => <TypedRow of={one} first={first} />} />,
        <SectionLabel key="booked">
          {joined(t('mobile.crm2.spend3.booked'), money(spend.expense_total ?? 0))}
        </SectionLabel>,
        <Text key="hint" style={kit.muted}>
          {t('mobile.crm2.spend3.booked_hint')}
        </Text>,
        <Rows
          key="booked rows"
          rows={spend.expenses ?? []}
          row={(one, first) => <BookedRow of={one} first={first} />}
        />,
        <Text key="total" style={[kit.heading, { textAlign: 'right' }]}>
          {`${t('mobile.crm2.spend3.all_total')}: ${money(spend.total)}`}
        </Text>,
      ]}
    </LongPage>
  );
}

const TypedRow = ({ of, first }: { of: AdSpend['rows'][number]; first: boolean }) => (
  <ReportRow
    first={first}
    title={joined(of.month, of.source_name)}
    sub={joined(of.campaign, of.note)}
    value={money(of.amount)}
  />
);

const BookedRow = ({ of, first }: { of: NonNullable<AdSpend['expenses']>[number]; first: boolean }) => (
  <ReportRow
    first={first}
    title={joined(of.doc_no, of.supplier_name) || '—'}
    sub={joined(fmtDate(of.doc_date), of.source_name, of.campaign, of.ad_id)}
    subLines={3}
    value={money(of.amount)}
  />
);
