import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import {
  campaignTitle,
  channelText,
  daysText,
  statusBadge,
  statusText,
  useManagesCampaigns,
} from '@/workspaces/crm/campaign/facts';
import { CAMPAIGN_CHANNELS, CAMPAIGN_STATUSES, fetchCampaigns } from '@/workspaces/crm/campaigns';
import { crmErr } from '@/workspaces/crm/errors';

const STATUSES = ['all', ...CAMPAIGN_STATUSES] as const;
const CHANNELS = ['all', ...CAMPAIGN_CHANNELS] as const;

/** What is done to be known, and what it has brought. */
export default function Campaigns() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useManagesCampaigns();
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const [channel, setChannel] = useState<(typeof CHANNELS)[number]>('all');
  const filter = {
    q: useDebounced(typed).trim(),
    status: status === 'all' ? undefined : status,
    channel: channel === 'all' ? undefined : channel,
  };
  const chips = `${status} ${channel}`;
  const load = async () => ({ chips, items: await fetchCampaigns(filter) });
  const answer = useFresh(load, { watch: JSON.stringify(filter), errorText: crmErr });
  const { data, error, refreshing, reload } = answer;
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="chart-bar"
          label={t('mobile.crm2.camp.report_short')}
          onPress={() => router.navigate('/crm/campaigns/report')}
        />
      </HeaderActions>
    ),
  });
  return (
    <ListFrame
      items={data?.chips === chips ? data.items : null} // active ones never stand under those cancelled
      keyOf={(one) => one.id}
      row={(one) => (
        <ListRow
          icon="bullhorn-variant-outline"
          title={campaignTitle(one)}
          subtitle={joined(
            channelText(one.channel),
            daysText(one),
            `${t('mobile.crm2.camp.leads')} ${one.leads}`,
            `${t('mobile.crm2.camp.customers')} ${one.customers}`,
          )}
          lines={3}
          subLines={6}
          value={one.revenue == null ? undefined : money(one.revenue)}
          badge={statusBadge(one.status)}
          onPress={() => router.navigate(`/crm/campaigns/${encodeURIComponent(one.id)}`)}
        />
      )}
      head={
        <>
          {manages && <AddButton label={t('mobile.crm2.camp.new')} to={'/crm/campaigns/new'} />}
          <SearchBox placeholder={t('mobile.crm2.camp.search')} value={typed} onChangeText={setTyped} />
          <ChipSet
            tabs
            scroll
            look="tint"
            options={STATUSES}
            value={status}
            onChange={setStatus}
            labelOf={(one) => (one === 'all' ? t('common.status_all') : statusText(one))}
          />
          <ChipSet
            tabs
            scroll
            look="tint"
            options={CHANNELS}
            value={channel}
            onChange={setChannel}
            labelOf={(one) => (one === 'all' ? t('common.status_all') : channelText(one))}
          />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.crm2.camp.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
