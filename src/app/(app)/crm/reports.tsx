import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { useRange } from '@/ui/dateRangeBar';
import { DayField } from '@/ui/dayField';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { Across } from '@/ui/form';
import { decimal, joined, money } from '@/ui/format';
import { LongPage, Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { Bar, ReportRow } from '@/ui/reportCards';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { isReversed } from '@/workspaces/crm/campaign/form';
import { crmErr } from '@/workspaces/crm/errors';
import { DealLines, funnelBars, named, percent, responseFigure, shareOf } from '@/workspaces/crm/report/figures';
import {
  type Conversion,
  type CrmReport,
  crmReportExcel,
  fetchCrmReport,
  type ReportBlock,
  type ReportQuery,
} from '@/workspaces/crm/reports';
import { crmMeta } from '@/workspaces/crm/setup';

const DAYS = { sheet: true, after: '2000-01-01', until: '2099-12-31' };
/** What each kind of conversion is told by, besides its name. */
const CONVERSIONS = [
  { block: 'by_source', title: 'mgmt.crm.by_source', by: [] },
  { block: 'by_campaign', title: 'mgmt.crm.by_campaign', by: ['source'] },
  { block: 'by_ad', title: 'mobile.crm2.spend3.by_ad', by: ['source', 'campaign'] },
  { block: 'by_product', title: 'mgmt.crm.by_product', by: [] },
] as const;

/** How the sales team has done in a period: everybody, or one of them. */
export default function CrmReports() {
  const { t } = useTranslation();
  const router = useRouter();
  const seesSpend = useAuthStore(({ claims }) => hasPerm(claims, 'crm.settings', 'crm.leads.all'));
  const meta = useShared(crmMeta, { focus: true }).data;
  const [days, setDays] = useRange();
  const [owner, setOwner] = useState<string | null>(null);
  const wrong = isReversed(days.from, days.to);
  const [last, setLast] = useState(days); // in order: as long as they are not, the report stays as it was
  if (!wrong && (last.from !== days.from || last.to !== days.to)) setLast(days);
  const asked: ReportQuery = { ...(wrong ? last : days), owner_id: owner };
  const report = useFresh(() => fetchCrmReport(asked), {
    ...{ question: JSON.stringify(asked), focus: false, errorText: crmErr },
  });
  return (
    <LongPage
      waits={!report.data}
      error={report.error}
      empty={t('mgmt.no_data')}
      refreshing={report.refreshing}
      onRefresh={() => report.reload(true)}
      head={
        <>
          <Across>
            <DayField
              {...DAYS}
              label={t('mgmt.from')}
              value={days.from}
              onChange={(from) => setDays({ ...days, from })}
            />
            <DayField {...DAYS} label={t('mgmt.to')} value={days.to} onChange={(to) => setDays({ ...days, to })} />
          </Across>
          {wrong && <ErrorLine text={t('mobile.crm2.bad_period')} />}
          {meta?.sees_all && (
            <SelectField
              captioned
              title={t('crm.owner')}
              icon="account-tie-outline"
              options={[
                { id: null, label: t('mgmt.crm.all_owners') },
                ...meta.users.map(({ id, name }) => ({ id, label: name })),
              ]}
              selectedId={owner}
              onSelect={setOwner}
            />
          )}
          {seesSpend && (
            <MenuGroup>
              <MenuRow
                first
                icon="cash-multiple"
                tint="orange"
                title={t('mgmt.spend.title')}
                subtitle={t('mobile.crm2.spend3.row_sub')}
                lines={2}
                subLines={2}
                onPress={() => router.navigate('/crm/ad-spend')}
              />
            </MenuGroup>
          )}
        </>
      }
    >
      {report.data?.summary && blocksOf(report.data, asked, t)}
    </LongPage>
  );
}

type Translate = ReturnType<typeof useTranslation>['t'];

/** The report part by part; its tables row by row. */
function blocksOf(report: CrmReport, asked: ReportQuery, t: Translate) {
  const none = t('mgmt.no_data');
  const head = (block: ReportBlock, title: string) => (
    <View key={block} style={kit.row}>
      <View style={kit.fill}>
        <SectionLabel>{title}</SectionLabel>
      </View>
      <ExcelButton compact path={crmReportExcel(asked, block)} name={`crm-${block}`} />
    </View>
  );
  const bars = funnelBars(report.funnel);
  return [
    <Summary key="summary" of={report.summary} />,
    head('funnel', t('mgmt.crm.funnel')),
    <Panel key="bars" gap={10}>
      {bars.length === 0 && <Text style={kit.muted}>{none}</Text>}
      {bars.map(({ key, count, ...bar }) => (
        <Bar key={key} {...bar} value={`${count} · ${shareOf(count, report.summary.leads)}%`} />
      ))}
      <Text style={kit.muted}>{t('mgmt.crm.funnel_hint')}</Text>
    </Panel>,
    <SectionLabel key="deals">{t('mgmt.crm.deals')}</SectionLabel>,
    <Panel key="deal figures" gap={4}>
      <DealLines
        of={report.deals}
        show={[
          ...(['d_created', 'd_won', 'd_lost', 'win_rate', 'cycle'] as const),
          ...(['won_mrr', 'won_one_off', 'won_first_year', 'pipeline', 'weighted'] as const),
        ]}
      />
    </Panel>,
    CONVERSIONS.map(({ block, title, by }) => [
      head(block, t(title)),
      <Rows
        key={`${block} rows`}
        rows={report[block] ?? []}
        row={(one, first) => <ConversionRow of={one} first={first} by={by} />}
      />,
      block === 'by_ad' && (
        <Text key="hint" style={kit.muted}>
          {t('mobile.crm2.spend3.by_ad_hint')}
        </Text>
      ),
    ]),
    head('reps', t('mgmt.crm.reps')),
    <Rows key="rep rows" rows={report.reps} row={(one, first) => <RepRow of={one} first={first} />} />,
    head('lost_reasons', t('mgmt.crm.lost_reasons')),
    <Rows
      key="reason rows"
      rows={report.lost_reasons}
      row={({ name, leads, deals }, first) => (
        <ReportRow first={first} title={name ?? '—'} sub={joined(named('leads', leads), named('d_deals', deals))} />
      )}
    />,
  ];
}

function Summary({ of }: { of: CrmReport['summary'] }) {
  const { t } = useTranslation();
  const { leads, contacted, won, lost, spend, cost_per_lead, cost_per_won } = of;
  return (
    <Figures across={2}>
      <Figure valueFirst label={t('mgmt.crm.leads')} value={String(leads)} />
      <Figure valueFirst label={t('mgmt.crm.contacted')} value={String(contacted)} />
      <Figure
        valueFirst
        label={t('mgmt.crm.won')}
        value={String(won)}
        sub={percent(of.conversion)}
        fill={won > 0 ? 'green' : undefined}
      />
      <Figure valueFirst label={t('mgmt.crm.lost')} value={String(lost)} />
      <Figure valueFirst {...responseFigure(of)} />
      {spend !== null && <Figure valueFirst label={t('mgmt.crm.spend')} value={money(spend)} />}
      {cost_per_lead !== null && (
        <Figure
          valueFirst
          label={t('mgmt.crm.cost_per_lead')}
          value={money(cost_per_lead)}
          sub={t('mgmt.crm.paid_leads', { n: of.paid_leads ?? 0 })}
        />
      )}
      {cost_per_won !== null && <Figure valueFirst label={t('mgmt.crm.cost_per_won')} value={money(cost_per_won)} />}
    </Figures>
  );
}

type ConversionProps = { of: Conversion; first: boolean; by: readonly ('source' | 'campaign')[] };

function ConversionRow({ of, first, by }: ConversionProps) {
  const { t } = useTranslation();
  const sum = (name: 'spend' | 'cost_per_lead' | 'cost_per_won') => of[name] !== null && named(name, money(of[name]));
  return (
    <ReportRow
      first={first}
      title={joined(...by.map((name) => of[name]), of.name ?? t('mgmt.crm.none'))}
      sub={joined(
        ...(['leads', 'contacted', 'won', 'lost'] as const).map((name) => named(name, of[name])),
        named('conversion', percent(of.conversion)),
        ...(['spend', 'cost_per_lead', 'cost_per_won'] as const).map(sum),
      )}
      subLines={6}
      value={money(of.won_value)}
    />
  );
}

function RepRow({ of, first }: { of: CrmReport['reps'][number]; first: boolean }) {
  const { tasks, overdue, avg_response_min } = of;
  return (
    <ReportRow
      first={first}
      title={of.name ?? '—'}
      sub={joined(
        ...(['leads', 'calls', 'talked'] as const).map((name) => named(name, of[name])),
        tasks !== null && named('tasks', tasks),
        named('meetings', of.meetings),
        numberOf(overdue) > 0 && named('overdue', overdue),
        avg_response_min !== null && named('avg_response', decimal(avg_response_min)),
        named('d_won', of.won),
      )}
      subLines={6}
      value={money(of.won_value)}
    />
  );
}
