import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { LongPage, Rows } from '@/ui/longPage';
import { Panel } from '@/ui/panel';
import { ExcelButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { statusText } from '@/workspaces/crm/campaign/facts';
import { CampaignFigures } from '@/workspaces/crm/campaign/figures';
import { PeriodFields } from '@/workspaces/crm/campaign/period';
import { ReportedCampaign } from '@/workspaces/crm/campaign/rows';
import {
  CAMPAIGN_STATUSES,
  type CampaignReport,
  campaignReportExcel,
  fetchCampaignReport,
} from '@/workspaces/crm/campaigns';
import { crmErr } from '@/workspaces/crm/errors';

const STATUSES = ['all', ...CAMPAIGN_STATUSES] as const;

/** Whether the answer tells of costs: not everybody may see them. */
const hasCosts = ({ items, total }: CampaignReport) => [...items, total].some((one) => one?.actual_cost != null);

/** All campaigns side by side, with what they cost and brought. */
export default function CampaignsReport() {
  const { t } = useTranslation();
  const [days, setDays] = useState({ from: '', to: '' });
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const filter = { ...days, status: status === 'all' ? undefined : status };
  const answer = useFresh(() => fetchCampaignReport(filter), {
    question: JSON.stringify(filter),
    focus: false,
    errorText: crmErr,
  });
  const { data: report, error, refreshing, reload } = answer;
  const costs = !!report && hasCosts(report);
  return (
    <LongPage
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <Panel gap={10}>
          <PeriodFields value={days} onChange={setDays} />
          <ChipSet
            tabs
            options={STATUSES}
            value={status}
            onChange={setStatus}
            labelOf={(one) => (one === 'all' ? t('common.status_all') : statusText(one))}
          />
          <ExcelButton path={campaignReportExcel(filter)} name="kampaniya-performansi" />
        </Panel>
      }
    >
      {report && [
        report.total && report.items.length > 0 && (
          <CampaignFigures
            key="total"
            of={report.total}
            costs={costs}
            show={['actual_cost', 'leads', 'customers', 'revenue', 'roas']}
          />
        ),
        <Rows
          key="rows"
          rows={report.items}
          row={(one, first) => <ReportedCampaign of={one} first={first} costs={costs} />}
          empty={t('mobile.crm2.camp.empty')}
        />,
        costs && (
          <Text key="hint" style={kit.muted}>
            {t('mobile.crm2.camp.roas_hint')}
          </Text>
        ),
      ]}
    </LongPage>
  );
}
