import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { LongPage, Rows } from '@/ui/longPage';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import {
  CampaignPill,
  campaignTitle,
  channelText,
  daysText,
  useManagesCampaigns,
} from '@/workspaces/crm/campaign/facts';
import { CampaignFigures } from '@/workspaces/crm/campaign/figures';
import { isReversed } from '@/workspaces/crm/campaign/form';
import { PeriodFields } from '@/workspaces/crm/campaign/period';
import { CostRow, CustomerOfCampaign, LeadOfCampaign, MonthRow } from '@/workspaces/crm/campaign/rows';
import { stepsFrom } from '@/workspaces/crm/campaign/steps';
import {
  type Campaign,
  deleteCampaign,
  fetchCampaignCard,
  fetchCampaignPerformance,
  setCampaignStatus,
} from '@/workspaces/crm/campaigns';
import { crmErr } from '@/workspaces/crm/errors';

const isUsed = ({ in_use }: Campaign) => Object.values(in_use).some((count) => count > 0);

export default function CampaignScreen() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

/** What a campaign costs, what it brings month by month, and whom. */
function Card({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useManagesCampaigns();
  const close = useClose('/crm/campaigns');
  const record = useRecord(() => fetchCampaignCard(id), {
    title: t('common.error'),
    errorText: crmErr,
    terms: ({ campaign }, action) => (action === 'delete' ? undefined : campaign.status),
  });
  const { campaign, costs, leads, customers } = record.data ?? {};

  const [days, setDays] = useState({ from: '', to: '' });
  const [asked, setAsked] = useState(days); // the last ones that are a period
  const choose = (chosen: typeof days) => {
    setDays(chosen);
    if (!isReversed(chosen.from, chosen.to)) setAsked(chosen);
  };
  const load = () => fetchCampaignPerformance(id, asked);
  const period = useFresh(load, { question: JSON.stringify(asked), focus: false, errorText: crmErr });
  const figures = period.data;

  useHeader({
    title: campaign?.doc_no ?? '',
    headerRight: () =>
      manages &&
      campaign && (
        <HeaderSquare
          icon="pencil-outline"
          label={t('common.edit')}
          onPress={() => router.navigate({ pathname: '/crm/campaigns/[id]/edit', params: { id } })}
        />
      ),
  });
  const remove = async (one: Campaign) => {
    const question = { title: t('mobile.crm2.camp.delete_q'), message: campaignTitle(one), yes: t('common.delete') };
    if (await ask({ ...question, danger: true })) await record.act('delete', () => deleteCampaign(id), close);
  };
  return (
    <LongPage
      error={record.error}
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
      head={campaign && <Head of={campaign} record={record} />}
    >
      {campaign && [
        <CampaignFigures
          key="figures"
          of={campaign}
          costs={campaign.can_see_costs}
          show={[
            ...(['budget', 'actual_cost', 'committed_cost', 'paid', 'leads'] as const),
            ...(['customers', 'revenue', 'cost_per_lead', 'cost_per_customer'] as const),
          ]}
          roasBelow="revenue"
        />,
        campaign.description && (
          <Panel key="description">
            <Text style={kit.text}>{campaign.description}</Text>
          </Panel>
        ),
        costs && [
          <SectionLabel key="costs">{t('mobile.crm2.camp3.costs')}</SectionLabel>,
          <CampaignFigures
            key="figures"
            costs
            of={{
              ...{ ...campaign, budget_used: null },
              ...{ actual_cost: costs.actual, committed_cost: costs.committed, paid: costs.paid },
            }}
            show={['actual_cost', 'committed_cost', 'paid']}
          />,
          <Rows
            key="rows"
            rows={costs.rows}
            row={(one, first) => <CostRow of={one} first={first} />}
            empty={t('mobile.crm2.camp3.no_costs')}
          />,
          <Text key="hint" style={kit.muted}>
            {t('mobile.crm2.camp3.costs_hint')}
          </Text>,
        ],
        <SectionLabel key="months">{t('mobile.crm2.camp.by_month')}</SectionLabel>,
        <Panel key="period">
          <PeriodFields value={days} onChange={choose} />
        </Panel>,
        figures ? (
          [
            <CampaignFigures
              key="figures"
              of={figures}
              costs={campaign.can_see_costs}
              show={['leads', 'customers', 'revenue', 'actual_cost']}
              roasBelow="actual_cost"
            />,
            <Rows
              key="rows"
              rows={figures.monthly}
              row={(one, first) => <MonthRow of={one} first={first} costs={campaign.can_see_costs} />}
            />,
          ]
        ) : (
          <PageState key="waits" inline error={period.error} onRetry={() => period.reload()} />
        ),
        leads && [
          <SectionLabel key="leads">{joined(t('mobile.crm2.camp.leads'), String(leads.length))}</SectionLabel>,
          <Rows
            key="rows"
            rows={leads}
            row={(one, first) => <LeadOfCampaign of={one} first={first} />}
            empty={t('mobile.crm2.camp.no_leads')}
          />,
        ],
        customers && [
          <SectionLabel key="customers">
            {joined(t('mobile.crm2.camp.customers'), String(customers.length))}
          </SectionLabel>,
          <Rows
            key="rows"
            rows={customers}
            row={(one, first) => <CustomerOfCampaign of={one} first={first} />}
            empty={t('mobile.crm2.camp.no_customers')}
          />,
        ],
        manages && !isUsed(campaign) && (
          <Button
            key="delete"
            look="line"
            tone="red"
            icon="trash-can-outline"
            label={t('common.delete')}
            busy={record.busy === 'delete'}
            onPress={() => remove(campaign)}
          />
        ),
      ]}
    </LongPage>
  );
}

type HeadProps = { of: Campaign; record: Pick<ReturnType<typeof useRecord>, 'busy' | 'act'> };

/** What it is, and where it can be moved. */
function Head({ of, record }: HeadProps) {
  const { t } = useTranslation();
  const manages = useManagesCampaigns();
  const steps = manages ? stepsFrom(of.status) : [];
  return (
    <>
      <Panel gap={4}>
        <Text style={kit.heading}>{of.name}</Text>
        <Text style={kit.muted}>{joined(channelText(of.channel), daysText(of))}</Text>
        <CampaignPill status={of.status} />
        {manages && isUsed(of) && <Text style={kit.muted}>{t('mobile.crm2.camp.no_delete_hint')}</Text>}
      </Panel>
      {steps.length > 0 && (
        <View style={kit.wrap}>
          {steps.map(({ to, text, icon }) => (
            <Button
              key={to}
              size="s"
              look={to === 'cancelled' ? 'line' : 'soft'}
              tone={to === 'cancelled' ? 'red' : 'purple'}
              icon={icon}
              label={t(`mobile.crm2.camp.${text}`)}
              busy={record.busy === to}
              onPress={() => record.act(to, () => setCampaignStatus(of.id, to))}
            />
          ))}
        </View>
      )}
    </>
  );
}
