import type { Amount } from '@/core/amount';
import type { Cycle, DealStage, LeadStatus, PlanKind } from './meta';

// The records that leads, deals and their activities tell of each other.

export const ACT_KINDS = ['call', 'task', 'meeting', 'note', 'sms', 'email'] as const;
export type ActivityKind = (typeof ACT_KINDS)[number];
export const CALL_RESULTS = ['talked', 'no_answer', 'busy', 'callback', 'wrong_number'] as const;
export type CallResult = (typeof CALL_RESULTS)[number];
export const MEETING_RESULTS = [
  'wants_offer',
  'thinking',
  'new_requirement',
  'wants_trial',
  'not_interested',
  'no_show',
  'postponed',
] as const;
export type MeetingResult = (typeof MEETING_RESULTS)[number];

export type CrmActivity = {
  id: string;
  kind: ActivityKind;
  subject: string;
  status: 'open' | 'done' | 'cancelled';
  /** The beginning of a meeting. */
  due_at?: string | null;
  ends_at?: string | null;
  done_at?: string | null;
  place?: string | null;
  link?: string | null;
  note?: string | null;
  lead_id?: string | null;
  lead_doc_no?: string | null;
  lead_name?: string | null;
  lead_phone?: string | null;
  /** Of an activity without a lead. */
  customer_name?: string | null;
  owner_name?: string | null;
  call_result?: CallResult | null;
  meeting_result?: MeetingResult | null;
  duration_min?: number | null;
  outcome?: string | null;
  overdue: boolean;
  /** It has taken place, and nobody has said how it ended. */
  needs_result: boolean;
  /** Something must come after it. */
  needs_next: boolean;
};

/** One line of a history. What `meta` holds depends on the kind. */
export type CrmEvent = {
  id: string;
  kind: string;
  meta?: Record<string, unknown> | null;
  message?: string | null;
  at: string;
  actor_name?: string | null;
};

type PartyRef = { id: string; name: string; doc_no?: string | null };
export type Duplicates = {
  leads: { id: string; doc_no: string; company?: string | null; name?: string | null; phone?: string | null }[];
  customers: { id: string; name: string; doc_no?: string | null; phone?: string | null }[];
};
/** As a list shows it. */
export type ListedLead = {
  id: string;
  doc_no: string;
  name: string;
  company?: string | null;
  phone?: string | null;
  source_name?: string | null;
  owner_name?: string | null;
  status?: Pick<LeadStatus, 'id' | 'name' | 'kind' | 'color'> | null;
  /** Somebody still works on it. */
  is_open: boolean;
  next_kind?: ActivityKind | null;
  next_subject?: string | null;
  next_activity_at?: string | null;
  next_meeting_at?: string | null;
  /** The next step is past its time. */
  overdue: boolean;
  no_next_step: boolean;
  last_activity_at?: string | null;
};
export type CrmLead = ListedLead & {
  whatsapp?: string | null;
  email?: string | null;
  voen?: string | null;
  city?: string | null;
  source_id?: string | null;
  campaign_id?: string | null;
  /** Its name. */
  campaign?: string | null;
  ad_name?: string | null;
  product?: string | null;
  modules?: string | null;
  users_count?: number | null;
  branches_count?: number | null;
  budget?: Amount | null;
  note?: string | null;
  tags: string[];
  status_changed_at: string;
  owner_id?: string | null;
  /** How often somebody has tried to reach them. */
  attempts: number;
  material?: string | null;
  material_sent_at?: string | null;
  dev_ref?: string | null;
  trial_until?: string | null;
  lost_reason?: string | null;
  lost_note?: string | null;
  created_at: string;
  customer?: PartyRef | null;
  /** The lead that this one has become a part of: nothing can be changed then. */
  merged_into_id?: string | null;
  merged_into?: { id: string; doc_no: string } | null;
  duplicates: Duplicates;
  activities: CrmActivity[];
  events: CrmEvent[];
};

/** A line of a deal or an offer; its numbers are texts as typed. */
export type DealLine = {
  /** Null for one that was typed by hand. */
  plan_id: string | null;
  name: string;
  kind: PlanKind;
  cycle: Cycle;
  qty: string;
  unit: string | null;
  unit_price: string;
  discount_pct: string;
};
export type CrmOffer = {
  id: string;
  doc_no: string;
  status: 'issued' | 'accepted' | 'rejected' | 'replaced';
  created_at: string;
  valid_until?: string | null;
  total: Amount;
};
export type ListedDeal = {
  id: string;
  doc_no: string;
  title: string;
  /** The customer's or the lead's name. */
  party?: string | null;
  stage?: Pick<DealStage, 'id' | 'name' | 'kind' | 'color'> | null;
  /** In percent. */
  probability: number;
  is_open: boolean;
  owner_name?: string | null;
  expected_close?: string | null;
  overdue_close: boolean;
  /** What it brings in a month, and once. */
  mrr: Amount;
  one_off: Amount;
};
export type CrmDeal = ListedDeal & {
  lead_id?: string | null;
  lead_doc_no?: string | null;
  lead_name?: string | null;
  customer_id?: string | null;
  customer_name?: string | null;
  stage_changed_at: string;
  owner_id?: string | null;
  won_at?: string | null;
  lost_reason?: string | null;
  lost_note?: string | null;
  discount_pct: Amount;
  note?: string | null;
  totals: { mrr: Amount; one_off: Amount; first_year: Amount };
  lines: (Omit<DealLine, 'qty' | 'unit_price' | 'discount_pct'> &
    Record<'qty' | 'unit_price' | 'discount_pct' | 'amount', Amount> & { id: string })[];
  offers: CrmOffer[];
  activities: CrmActivity[];
  events: CrmEvent[];
};
