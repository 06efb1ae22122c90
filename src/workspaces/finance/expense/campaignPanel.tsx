import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { tell } from '@/ui/dialog';
import { ListField } from '@/ui/listField';
import { Panel } from '@/ui/panel';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import type { useRecord } from '@/ui/useRecord';
import { type Expense, setExpenseCampaign } from '../expenses';
import { campaignOptions } from '../options';
import { useLineName } from './facts';

type Props = { x: Expense; record: Pick<ReturnType<typeof useRecord>, 'act' | 'sending'> };

/** The campaigns that bear a posted expense: the one thing of it that still changes. */
export function CampaignPanel({ x, record }: Props) {
  const { t } = useTranslation();
  const nameOf = useLineName();
  const campaigns = useFresh(() => fetchCampaignOptions(true), { focus: false });
  const options = campaignOptions(campaigns.data);
  const choose = (line: string | null, campaign: string | null) =>
    record.act(
      'campaign',
      () => setExpenseCampaign(x.id, line, campaign),
      () => tell(t('mobile.fin2.si.campaign_changed')),
    );
  return (
    <Panel title={t('mobile.fin2.exp.campaign')}>
      <ListField
        list={campaigns}
        title={t('mobile.fin2.exp.campaign')}
        options={withOwn(options, x.campaign_id, x.campaign_name)}
        selectedId={x.campaign_id}
        onSelect={(id) => choose(null, id)}
        disabled={record.sending}
      />
      {(x.lines ?? []).map((line, i) => (
        <ListField
          key={line.id}
          list={campaigns}
          title={nameOf(line, i)}
          captioned
          options={options}
          selectedId={line.campaign_id ?? undefined}
          onSelect={(id) => choose(line.id, id)}
          placeholder={`${i + 1}. ${t('mobile.fin2.exp.campaign')}`}
          disabled={record.sending}
        />
      ))}
      <Text style={kit.muted}>{t('mobile.fin2.si.campaign_posted_hint')}</Text>
    </Panel>
  );
}
