import type { Amount } from '@/core/amount';
import { api, patch, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';

// What the company has set up for its sales: the steps of leads and deals, prices, offers.

export type StatusKind = 'open' | 'won' | 'lost' | 'junk';
/** What a lead is asked for that comes into a status. */
export const STATUS_ACTIONS = ['none', 'callback', 'retry', 'offer', 'material', 'dev', 'trial'] as const;
export type LeadStatus = {
  id: string;
  name: string;
  kind: StatusKind;
  action: (typeof STATUS_ACTIONS)[number];
  /** #RRGGBB */
  color: string | null;
  sort: number;
  is_active: boolean;
};
export type LeadSource = { id: string; name: string; sort: number; is_active: boolean };
export type LostReason = LeadSource;
/** Somebody who may own leads and deals. */
export type CrmUser = { id: string; name: string };
export type CrmMeta = {
  /** The inactive ones too. */
  statuses: LeadStatus[];
  sources: LeadSource[];
  lost_reasons: LostReason[];
  users: CrmUser[];
  me: string;
  /** The user works with everybody's leads. */
  sees_all: boolean;
  /** The user may change who owns a lead or a deal. */
  can_assign: boolean;
};
export const fetchCrmMeta = (signal?: AbortSignal) => api<CrmMeta>('/crm/meta', { signal });

export type DealStage = {
  id: string;
  name: string;
  kind: 'open' | 'won' | 'lost';
  /** In percent: how likely such a deal is won. */
  probability: number;
  color: string | null;
  sort: number;
  is_active: boolean;
};
export const PLAN_KINDS = ['subscription', 'addon', 'implementation', 'service'] as const;
export type PlanKind = (typeof PLAN_KINDS)[number];
export const CYCLES = ['month', 'quarter', 'year', 'once'] as const;
export type Cycle = (typeof CYCLES)[number];
export type PricePlanInput = {
  code: string | null;
  name: string;
  product: string | null;
  kind: PlanKind;
  cycle: Cycle;
  /** For a cycle; "0" when only the users are paid for. */
  price: Amount;
  per_user_price: Amount | null;
  /** Those that the price includes. */
  included_users: number | null;
  unit: string | null;
  description: string | null;
  is_active: boolean;
  /** Left out for a plan that has none. */
  sort?: number | null;
};
export type PricePlan = PricePlanInput & { id: string };
export const OFFER_TEXTS = [
  'offer_subtitle',
  'offer_deployment',
  'offer_intro',
  'offer_services',
  'offer_terms',
  'offer_highlight',
  'offer_contacts',
] as const;
type OfferTexts = Record<(typeof OFFER_TEXTS)[number], string | null>;
export type OfferSettingsInput = OfferTexts & {
  offer_valid_days: number;
  vat_rate: Amount;
  prices_with_vat: boolean;
  yearly_discount_pct: Amount;
  /** A data address with a picture. */
  offer_logo: string | null;
};
/** `defaults`: what is printed where a text is missing. */
export type OfferSettings = OfferSettingsInput & { defaults: Partial<OfferTexts> };
export type DealsMeta = { stages: DealStage[]; plans: PricePlan[]; offer_settings: OfferSettings };
export const fetchDealsMeta = (signal?: AbortSignal) => api<DealsMeta>('/crm/deals-meta', { signal });

/** Those that can be chosen, in their order. */
export const activeOf = <R extends { is_active: boolean; sort?: number | null }>(rows: readonly R[]) =>
  rows.filter((row) => row.is_active).sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0));

// ---------------------------------------------------------------- the office changes it

const createPlan = createsRecord({
  kind: 'crm_plan',
  of: (_: PricePlanInput) => 'all',
  list: async (_, signal) => (await fetchDealsMeta(signal)).plans,
  same: (there, sent) => sameFields(there, sent),
  send: (body, signal) => post<unknown>('/crm/plans', body, { signal }),
});
/** Without an id a new one. */
export const savePlan = savesRecord(createPlan, (id, body) => put<unknown>(`/crm/plans/${pathId(id)}`, body));
export const saveOfferSettings = (body: OfferSettingsInput) => put<unknown>('/crm/offer-settings', body);

const LISTS = {
  statuses: async (signal: AbortSignal) => (await fetchCrmMeta(signal)).statuses,
  sources: async (signal: AbortSignal) => (await fetchCrmMeta(signal)).sources,
  'lost-reasons': async (signal: AbortSignal) => (await fetchCrmMeta(signal)).lost_reasons,
  'deal-stages': async (signal: AbortSignal) => (await fetchDealsMeta(signal)).stages,
};
export type SettingsList = keyof typeof LISTS;
export type SettingsItem = { name: string; sort: number | null; is_active: boolean } & Partial<
  Pick<LeadStatus, 'kind' | 'color' | 'action'> & Pick<DealStage, 'probability'>
>;
const item = (list: SettingsList) =>
  savesRecord(
    createsRecord({
      kind: `crm_${list}`,
      of: (_: SettingsItem) => 'all',
      list: (_, signal): Promise<{ id: string; name: string }[]> => LISTS[list](signal),
      same: (there, sent) => sameFields(there, filledOf(sent)), // the server gives a place to one that has none
      send: (body, signal) => post<unknown>(`/crm/settings/${list}`, body, { signal }),
    }),
    (id, body) => patch<unknown>(`/crm/settings/${list}/${pathId(id)}`, body),
  );
const ITEMS = Object.fromEntries((Object.keys(LISTS) as SettingsList[]).map((list) => [list, item(list)]));
/** Without an id a new one. */
export const saveSettingsItem = (list: SettingsList, id: string | null, body: SettingsItem) => ITEMS[list](id, body);

/** The standard steps of a sale, and which of them would take the place of each of the company's own. */
export type SalesSteps = {
  steps: (Pick<LeadStatus, 'name' | 'kind' | 'color' | 'action'> & { code: string })[];
  current: {
    id: string;
    name: string;
    kind: StatusKind;
    is_active: boolean;
    leads: number;
    kept: boolean;
    /** The code of a step. */
    suggest?: string | null;
  }[];
};
export const fetchSalesSteps = (signal?: AbortSignal) => api<SalesSteps>('/crm/sales-steps', { signal });
type Mapping = Record<string, string | null | undefined>;
const applySteps = changesState({
  kind: 'crm_sales_steps',
  decides: false,
  of: (_: Mapping) => 'all',
  read: (_, signal) => fetchSalesSteps(signal),
  reached: (there, mapping) =>
    !!there &&
    Object.keys(mapping).length > 0 &&
    !there.current.some(({ id, is_active, leads }) => id in mapping && (is_active || leads > 0)),
  send: (mapping, signal) => post<{ moved: number }>('/crm/sales-steps', { mapping }, { signal }),
});
/** `mapping`: the code of a step by the id of a status. How many leads it has moved is not known after a lost answer. */
export async function applySalesSteps(mapping: Mapping): Promise<{ moved?: number }> {
  const answer = await applySteps(mapping);
  return answer && 'moved' in answer ? answer : {};
}
