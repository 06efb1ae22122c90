import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { Tone } from '@/ui/theme';
import type { ListedLead } from './records';

export const CAMPAIGN_CHANNELS = ['google', 'facebook', 'instagram', 'tiktok', 'other'] as const;
export const CAMPAIGN_TONE = {
  draft: 'grey',
  active: 'green',
  completed: 'blue',
  cancelled: 'red',
} as const satisfies Record<string, Tone>;
export type CampaignStatus = keyof typeof CAMPAIGN_TONE;
export const CAMPAIGN_STATUSES = Object.keys(CAMPAIGN_TONE) as CampaignStatus[];

export type CampaignInput = {
  name: string;
  channel: (typeof CAMPAIGN_CHANNELS)[number];
  start_date: string | null;
  end_date: string | null;
  /** In the campaign's own currency; all other amounts are manats. */
  budget: Amount | null;
  currency: 'AZN' | 'USD' | 'EUR';
  description: string | null;
  status: CampaignStatus;
};
/** What it has cost and brought. Costs are null for who may not see them. */
export type CampaignResult = {
  actual_cost?: Amount | null;
  leads: number;
  customers: number;
  /** In percent. */
  conversion?: Amount | null;
  revenue?: Amount | null;
  /** Revenue by cost. */
  roas?: Amount | null;
};
type PerHead = { cost_per_lead?: Amount | null; cost_per_customer?: Amount | null };
export type CampaignRow = Pick<CampaignInput, 'name' | 'channel' | 'status' | 'start_date' | 'end_date'> &
  Pick<CampaignResult, 'leads' | 'customers' | 'revenue'> & { id: string; doc_no: string };
export type Campaign = CampaignInput &
  CampaignResult &
  PerHead & {
    id: string;
    doc_no: string;
    can_see_costs: boolean;
    /** In percent. */
    budget_used?: Amount | null;
    committed_cost?: Amount | null;
    paid?: Amount | null;
    /** With any of them it can't be deleted. */
    in_use: { leads: number; customers: number; costs: number };
  };

const PATH = '/crm/campaigns';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;
export type CampaignFilter = { q?: string; status?: CampaignStatus; channel?: string };
export const fetchCampaigns = async (filter: CampaignFilter, signal?: AbortSignal) =>
  (await api<{ items: CampaignRow[] }>(PATH + query(filter), { signal })).items;
export const fetchCampaign = (id: string, signal?: AbortSignal) => api<Campaign>(at(id), { signal });

export type CampaignLead = Pick<ListedLead, 'id' | 'doc_no' | 'company' | 'name' | 'status' | 'owner_name'> & {
  created_at: string;
  customer_doc_no?: string | null;
};
export const fetchCampaignLeads = (id: string) => api<CampaignLead[]>(at(id, '/leads'));
export type CampaignCustomer = {
  id: string;
  doc_no?: string | null;
  name?: string | null;
  originating_lead_doc_no?: string | null;
  acquired_at?: string | null;
  revenue: Amount;
};
export const fetchCampaignCustomers = (id: string) => api<CampaignCustomer[]>(at(id, '/customers'));
export type CampaignCosts = {
  actual: Amount;
  committed: Amount;
  paid: Amount;
  rows: {
    id: string;
    kind: string;
    doc_no?: string | null;
    supplier_name?: string | null;
    date?: string | null;
    status: string;
    description?: string | null;
    ad_id?: string | null;
    amount: Amount | null;
    paid?: Amount | null;
  }[];
};
export const fetchCampaignCosts = (id: string) => api<CampaignCosts>(at(id, '/costs'));

/** A campaign with all that belongs to it. What does not come, or is not for this user, is null. */
export async function fetchCampaignCard(id: string) {
  const orNull = <T>(load: Promise<T>) => load.catch(() => null);
  const people = [orNull(fetchCampaignLeads(id)), orNull(fetchCampaignCustomers(id))] as const;
  const campaign = await fetchCampaign(id);
  const costs = campaign.can_see_costs ? await orNull(fetchCampaignCosts(id)) : null;
  const [leads, customers] = await Promise.all(people);
  return { campaign, costs, leads, customers };
}

export type Period = { from?: string; to?: string };
export type CampaignPerformance = CampaignResult & {
  monthly: { month: string; cost: Amount | null; leads: number; customers: number; revenue: Amount }[];
};
/** Without a day its whole life. */
export const fetchCampaignPerformance = (id: string, period: Period = {}) =>
  api<CampaignPerformance>(at(id, `/performance${query(period)}`));
export type CampaignReport = {
  items: (CampaignResult & PerHead & { id: string; doc_no: string; name: string; budget?: Amount | null })[];
  total?: CampaignResult | null;
};
export type ReportFilter = Period & { status?: CampaignStatus };
export const fetchCampaignReport = (filter: ReportFilter) => api<CampaignReport>(`${PATH}/report${query(filter)}`);
export const campaignReportExcel = (filter: ReportFilter) => `${PATH}/report${query({ ...filter, xlsx: true })}`;

const create = createsRecord({
  kind: 'crm_campaign',
  of: (_: CampaignInput) => 'all',
  list: (_, signal) => fetchCampaigns({}, signal),
  same: (there, sent) => sameFields(there, sent),
  send: (body, signal) => post<{ id: string }>(PATH, body, { signal }),
});
/** Without an id a new one. The answer has the id. */
export const saveCampaign = savesRecord(create, (id, body) => put<{ id: string }>(at(id), body));

const move = changesState({
  kind: 'crm_campaign_status',
  decides: false,
  of: ({ id }: { id: string; status: CampaignStatus }) => id,
  read: fetchCampaign,
  reached: (there, { status }) => there?.status === status,
  send: ({ id, status }, signal) => post<unknown>(at(id, '/status'), { status }, { signal }),
});
export const setCampaignStatus = (id: string, status: CampaignStatus) => move({ id, status });
const remove = deletesRecord('crm_campaign_deletion', (_, signal) => fetchCampaigns({}, signal), PATH);
export const deleteCampaign = (id: string) => remove({ id });
