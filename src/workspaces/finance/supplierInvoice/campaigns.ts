import { useTranslation } from 'react-i18next';
import { fetchCampaignOptions } from '@/core/company/campaigns';
import { joined } from '@/ui/format';
import { withOwn } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { useHasCampaigns } from '../expense/furtherData';
import { campaignOptions } from '../options';
import type { SupplierInvoiceLine } from '../supplierInvoices';

type Named = Pick<SupplierInvoiceLine, 'campaign_id' | 'campaign_doc_no' | 'campaign_name'>;
export const campaignText = ({ campaign_doc_no, campaign_name }: Named) =>
  joined(campaign_doc_no, campaign_name) || '—';

/** What the lines can be charged to, their own campaigns included; null for a company that has none. */
export function useCampaignChoice(lines: readonly Named[], closedToo: boolean) {
  const { t } = useTranslation();
  const has = useHasCampaigns();
  const list = useFresh(has ? () => fetchCampaignOptions(closedToo) : null, { focus: false });
  const none = t('mobile.fin2.si.no_campaign');
  const options = lines.reduce(
    (all, line) => withOwn(all, line.campaign_id, list.data ? campaignText(line) : '…'),
    campaignOptions(list.data, none),
  );
  return has ? { list, options } : null;
}
export type CampaignChoice = ReturnType<typeof useCampaignChoice>;
