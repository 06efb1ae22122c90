import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Bar, Line } from '@/ui/reportCards';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import type { ProjectPortfolio } from '@/workspaces/projects/portfolio';
import { HEALTH_TINT } from '@/workspaces/projects/texts';
import { RowWithCall } from '../callButton';
import type { CrmNumbers, SubscriptionNumbers } from '../reports';
import { DealLines, funnelBars, named, percent, responseFigure } from './figures';

// The managers' figures: each block comes from a call of its own.

export function SalesBlock({ of: { summary, deals, funnel, by_source, reps } }: { of: CrmNumbers }) {
  const { t } = useTranslation();
  const { won, spend, cost_per_lead } = summary;
  const shown = funnel.filter(({ status_id, kind }) => status_id !== null || kind === 'won');
  return (
    <>
      <SectionLabel>{joined(t('mgmt.dash.crm'), t('mgmt.dash.this_month'))}</SectionLabel>
      <Figures across={2}>
        <Figure valueFirst label={t('mgmt.crm.leads')} value={String(summary.leads)} />
        <Figure valueFirst label={t('mgmt.crm.contacted')} value={String(summary.contacted)} />
        <Figure valueFirst label={t('mgmt.crm.won')} value={String(won)} fill={won > 0 ? 'green' : undefined} />
        <Figure valueFirst label={t('mgmt.crm.conversion')} value={percent(summary.conversion)} />
        <Figure valueFirst {...responseFigure(summary)} />
        {numberOf(spend) !== 0 ? (
          <Figure
            valueFirst
            label={t('mgmt.crm.spend')}
            value={money(spend)}
            sub={numberOf(cost_per_lead) !== 0 ? `${t('mgmt.crm.cost_per_lead')}: ${money(cost_per_lead)}` : undefined}
          />
        ) : (
          <Figure valueFirst label={t('mgmt.crm.lost')} value={String(summary.lost)} />
        )}
      </Figures>
      <Panel title={t('mgmt.crm.deals')} gap={4}>
        <Line label={t('mgmt.crm.d_won')} value={joined(String(deals.won), money(deals.won_first_year))} />
        <DealLines
          of={deals}
          show={[
            'won_mrr',
            'win_rate',
            ...(deals.avg_cycle_days === null ? [] : (['cycle'] as const)),
            'pipeline',
            'weighted',
          ]}
        />
      </Panel>
      {shown.length > 0 && (
        <Panel title={t('mgmt.crm.funnel')} gap={10}>
          {funnelBars(shown).map(({ key, count, ...bar }) => (
            <Bar key={key} {...bar} value={String(count)} />
          ))}
        </Panel>
      )}
      {by_source.length > 0 && (
        <Panel title={t('mgmt.crm.by_source')} gap={4}>
          {by_source.map((row) => (
            <Line
              key={row.source_id ?? ''}
              label={row.name ?? t('mgmt.crm.none')}
              value={joined(String(row.leads), named('won', row.won), percent(row.conversion))}
            />
          ))}
        </Panel>
      )}
      {reps.length > 0 && (
        <Panel title={t('mgmt.crm.reps')} gap={0}>
          {reps.map((rep, i) => (
            <InnerRow
              key={rep.user_id}
              first={i === 0}
              title={rep.name ?? '—'}
              sub={joined(
                ...(['leads', 'calls', 'meetings'] as const).map((name) => named(name, rep[name])),
                named('d_won', rep.won),
              )}
              subLines={3}
            >
              {rep.overdue > 0 && <Text style={kit.error}>{`${t('mgmt.crm.overdue')}: ${rep.overdue}`}</Text>}
            </InnerRow>
          ))}
        </Panel>
      )}
    </>
  );
}

const SOON = 30; // days

export function SubscriptionsBlock({ of }: { of: SubscriptionNumbers }) {
  const { t } = useTranslation();
  const link = useLink();
  const { overdue } = of;
  const ending = of.renewals.filter(({ days }) => days <= SOON);
  return (
    <>
      <SectionLabel>{t('mgmt.dash.subs')}</SectionLabel>
      <Figures across={2}>
        <Figure valueFirst label="MRR" value={money(of.mrr)} />
        <Figure valueFirst label="ARR" value={money(of.arr)} />
        <Figure valueFirst label={t('mgmt.subs.active')} value={String(of.active)} />
        <Figure
          valueFirst
          label={t('mgmt.subs.overdue')}
          value={money(of.overdue_total)}
          fill={overdue.length > 0 ? 'red' : undefined}
        />
      </Figures>
      {overdue.length > 0 && (
        <Panel title={t('mgmt.subs.overdue_list')} edge={colors.danger} gap={0}>
          {overdue.map(({ id, doc_no, customer_id, customer_name, customer_phone, amount, days }, i) => (
            <RowWithCall
              key={id}
              first={i === 0}
              onCall={customer_phone ? () => openLink(telUrl(customer_phone)) : undefined}
            >
              {(first) => (
                <InnerRow
                  first={first}
                  title={customer_name ?? doc_no}
                  sub={joined(doc_no, money(amount), `${t('mgmt.subs.days_late')}: ${days}`)}
                  subLines={3}
                  onPress={
                    customer_id ? link({ pathname: '/manage/customers/[id]', params: { id: customer_id } }) : undefined
                  }
                />
              )}
            </RowWithCall>
          ))}
        </Panel>
      )}
      {ending.length > 0 && (
        <Panel title={t('mgmt.subs.renew_30')} gap={4}>
          {ending.map(({ id, doc_no, customer_name, end_date, mrr }) => (
            <Line key={id} label={customer_name ?? doc_no} value={joined(fmtDate(end_date), money(mrr))} />
          ))}
        </Panel>
      )}
    </>
  );
}

const healthText = (health: string) => codeText('mobile.crm.health_', health);

export function ProjectsBlock({ of }: { of: ProjectPortfolio }) {
  const { t } = useTranslation();
  const { rows, go_lives_this_month: starts, late_tasks, open_issues } = of;
  const urgent = rows.filter(({ health, blocking }) => ['late', 'at_risk'].includes(health) || blocking > 0);
  const count = (label: string, n: number, fill?: Tone) => (
    <Figure valueFirst label={label} value={String(n)} fill={n > 0 ? fill : undefined} />
  );
  return (
    <>
      <SectionLabel>{t('mgmt.dash.projects')}</SectionLabel>
      <Figures across={2}>
        {count(t('mgmt.prj.active'), rows.length)}
        {count(t('mgmt.prj.golives'), starts.length)}
        {count(t('mgmt.prj.late_tasks'), late_tasks, 'red')}
        {count(t('mgmt.prj.open_issues'), open_issues, 'orange')}
      </Figures>
      <View style={kit.wrap}>
        {Object.entries(of.by_health).map(([health, n]) => (
          <Pill key={health} tone={toneOf(HEALTH_TINT, health)} label={`${healthText(health)} ${n}`} />
        ))}
      </View>
      {urgent.length > 0 && (
        <Panel title={t('mgmt.prj.attention')} gap={0}>
          {urgent.map(({ id, name, customer_name, health, planned_go_live, hours_used }, i) => (
            <InnerRow
              key={id}
              first={i === 0}
              title={name}
              sub={joined(
                customer_name,
                planned_go_live && `${t('mgmt.prj.go_live')}: ${fmtDate(planned_go_live)}`,
                hours_used !== null && percent(hours_used),
              )}
              subLines={3}
            >
              <Pill tone={toneOf(HEALTH_TINT, health)} label={healthText(health)} />
            </InnerRow>
          ))}
        </Panel>
      )}
      {starts.length > 0 && (
        <Panel title={t('mgmt.prj.golives')} gap={4}>
          {starts.map(({ id, name, date }) => (
            <Line key={id} label={name} value={fmtDate(date)} />
          ))}
        </Panel>
      )}
    </>
  );
}
