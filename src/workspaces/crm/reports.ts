import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { query } from '@/core/paths';
import type { StatusKind } from './meta';
import type { ActivityKind, CrmActivity, ListedLead } from './records';

/** What the signed-in user has to do. */
export type MyDay = {
  open_leads: number;
  done_today: Partial<Record<ActivityKind, number>>;
  /** They have taken place, and nobody has said how they ended. */
  results: CrmActivity[];
  overdue: CrmActivity[];
  today: CrmActivity[];
  upcoming: CrmActivity[];
  no_next_step: ListedLead[];
  new_leads: ListedLead[];
};
export const fetchMyDay = () => api<MyDay>('/crm/my-day');

type Range = { from: string; to: string };
type Known = Amount | null;

/** What advertising has cost. */
export type AdSpend = {
  /** Typed by hand, which is no longer done. */
  manual_total?: Known;
  rows: {
    id: string;
    month: string;
    source_name?: string | null;
    campaign?: string | null;
    note?: string | null;
    amount: Amount;
  }[];
  /** Booked with expenses. */
  expense_total?: Known;
  expenses?:
    | {
        doc_id: string;
        doc_no?: string | null;
        supplier_name?: string | null;
        doc_date: string;
        source_name?: string | null;
        campaign?: string | null;
        ad_id?: string | null;
        amount: Amount;
      }[]
    | null;
  total: Amount;
};
export const fetchAdSpend = (range: Range) => api<AdSpend>(`/mgmt/ad-spend${query(range)}`);

/** What came of leads that have something in common. */
export type Conversion = {
  /** Null for those without one. */
  name: string | null;
  source?: string | null;
  campaign?: string | null;
  leads: number;
  contacted: number;
  won: number;
  lost: number;
  conversion: Known;
  spend: Known;
  cost_per_lead: Known;
  cost_per_won: Known;
  won_value: Known;
};
type Funnel = { status_id: string | null; name: string | null; kind: StatusKind; color?: string | null; count: number };
export type CrmReport = {
  summary: {
    leads: number;
    contacted: number;
    won: number;
    lost: number;
    paid_leads: number;
    conversion: Known;
    avg_response_min: Known;
    within_hour: Known;
    spend: Known;
    cost_per_lead: Known;
    cost_per_won: Known;
  };
  funnel: Funnel[];
  deals: { created: number; won: number; lost: number; open: number } & Record<
    'win_rate' | 'avg_cycle_days' | 'won_mrr' | 'won_one_off' | 'won_first_year' | 'open_first_year' | 'open_weighted',
    Known
  >;
  by_source: Conversion[];
  by_campaign: Conversion[];
  by_ad: Conversion[];
  by_product: Conversion[];
  reps: {
    user_id: string;
    name: string;
    leads: number;
    calls: number;
    talked: number;
    tasks: number | null;
    meetings: number;
    overdue: number;
    avg_response_min: Known;
    won: number;
    won_value: Known;
  }[];
  lost_reasons: { reason_id: string | null; name: string | null; leads: number; deals: number }[];
};
export type ReportBlock = 'funnel' | 'by_source' | 'by_campaign' | 'by_ad' | 'by_product' | 'reps' | 'lost_reasons';
export type ReportQuery = Range & { owner_id?: string | null };
export const fetchCrmReport = (asked: ReportQuery) => api<CrmReport>(`/mgmt/crm${query(asked)}`);
export const crmReportExcel = (asked: ReportQuery, block: ReportBlock) =>
  `/mgmt/crm${query({ ...asked, xlsx: block })}`;

/** The current month. */
export type CrmNumbers = {
  summary: Omit<CrmReport['summary'], 'paid_leads' | 'cost_per_won'>;
  deals: Omit<CrmReport['deals'], 'created' | 'lost' | 'won_one_off'>;
  funnel: Funnel[];
  by_source: { source_id: string | null; name: string | null; leads: number; won: number; conversion: Known }[];
  reps: {
    user_id: string;
    name: string;
    leads: number;
    calls: number;
    meetings: number;
    won: number;
    overdue: number;
  }[];
};
export const fetchCrmNumbers = async () => (await api<{ crm: CrmNumbers }>('/mgmt/dashboard')).crm;

export type SubscriptionNumbers = {
  mrr: Known;
  arr: Known;
  active: number;
  overdue_total: Known;
  overdue: {
    id: string;
    doc_no: string;
    customer_id: string;
    customer_name: string;
    customer_phone?: string | null;
    amount: Amount;
    days: number;
  }[];
  renewals: { id: string; doc_no: string; customer_name: string; end_date: string; mrr: Amount; days: number }[];
};
export const fetchSubscriptionNumbers = () => api<SubscriptionNumbers>('/mgmt/subs?months=1');

// ---------------------------------------------------------------- the daily digest

/** The settings that the app doesn't know go back as they came. */
export type DigestSettings = { digest_push: boolean; digest_sms: boolean } & Record<string, unknown>;
const DIGEST = '/mgmt/digest';
export const fetchDigestSettings = () => api<DigestSettings>(`${DIGEST}-settings`);
export const saveDigestSettings = (body: DigestSettings) => put<DigestSettings>(`${DIGEST}-settings`, body);
export const sendDigestNow = async () => (await post<{ sent: number }>(`${DIGEST}/send-now`)).sent;
