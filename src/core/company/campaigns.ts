import { api } from '../api';
import { query } from '../paths';

export type CampaignOption = { id: string; doc_no: string; name: string };
/** Only companies with the "crm" module have any. */
export const fetchCampaignOptions = (closedToo = false) =>
  api<CampaignOption[]>(`/crm/campaigns/options${query({ include_closed: closedToo || null })}`);
