import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined } from '@/ui/format';
import { Pill } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { CAMPAIGN_TONE, type CampaignInput } from '../campaigns';

/** Whether the user makes, changes and deletes campaigns. */
export const useManagesCampaigns = () => useAuthStore(({ claims }) => hasPerm(claims, 'crm.campaigns', 'crm.settings'));

export const campaignTitle = ({ doc_no, name }: { doc_no?: string | null; name?: string | null }) =>
  joined(doc_no, name) || '—';
export const channelText = (channel: string) => codeText('mobile.crm2.camp.ch_', channel);
export const statusText = (status: string) => codeText('mobile.crm2.camp.status_', status);
/** Empty when neither day is set. */
export const daysText = ({ start_date, end_date }: Pick<CampaignInput, 'start_date' | 'end_date'>) =>
  start_date || end_date ? `${fmtDate(start_date)} – ${fmtDate(end_date)}` : '';

export const statusBadge = (status: string) => ({ label: statusText(status), tone: toneOf(CAMPAIGN_TONE, status) });
export const CampaignPill = ({ status }: { status: string }) => <Pill {...statusBadge(status)} />;
