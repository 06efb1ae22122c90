import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { ListField } from '@/ui/listField';
import { Panel } from '@/ui/panel';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { type Expense, setExpenseCampaign } from '../expenses';
import { campaignOptions, finErr } from '../kit';
import { useLineName } from './facts';

/** The campaigns that bear a posted expense: the one thing of it that still changes. */
export function CampaignPanel({ x, onChange }: { x: Expense; onChange: (changed: Expense) => void }) {
  const { t } = useTranslation();
  const nameOf = useLineName();
  const campaigns = useFresh(() => fetchCampaignOptions(true), { focus: false });
  const { busy, error, run } = useAction(finErr);
  const options = campaignOptions(campaigns.data);
  const choose = (line: string | null, campaign: string | null) =>
    run('campaign', async () => {
      onChange(await setExpenseCampaign(x.id, line, campaign));
      tell(t('mobile.fin2.si.campaign_changed'));
    });
  return (
    <Panel title={t('mobile.fin2.exp.campaign')}>
      <ListField
        list={campaigns}
        title={t('mobile.fin2.exp.campaign')}
        options={withOwn(options, x.campaign_id, x.campaign_name)}
        selectedId={x.campaign_id}
        onSelect={(id) => choose(null, id)}
        disabled={busy !== null}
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
          disabled={busy !== null}
        />
      ))}
      {error && <ErrorLine text={error} />}
      <Text style={kit.muted}>{t('mobile.fin2.si.campaign_posted_hint')}</Text>
    </Panel>
  );
}
