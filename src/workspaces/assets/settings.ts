import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { FaMethod, FaStandard } from './assets';

/** How the company depreciates. What it holds besides goes back as it came. */
export type FaSettings = {
  /** Purchases below it are offered as expenses. */
  capitalisation_threshold: Amount;
  start_rule: 'next_month' | 'same_month';
  disposal_month_depreciated: boolean;
  small_business_coefficient: Amount | null;
  /** Above it a disposal waits for the owner; null: none does. */
  disposal_approval_amount?: Amount | null;
  accounting_standard?: FaStandard | null;
  tax_disposal_rule?: 'proceeds' | 'residual' | null;
  revaluation_reserve_account_id?: string | null;
};
const SETTINGS = '/fixed-assets/settings';
export const fetchFaSettings = () => api<FaSettings>(SETTINGS);
export const saveFaSettings = (settings: FaSettings) => put<FaSettings>(SETTINGS, settings);

export type FaCategoryInput = {
  code: string;
  name: string;
  name_en: string | null;
  name_ru: string | null;
  active: boolean;
  method: FaMethod;
  declining_factor: string | null;
  useful_life_months: number;
  salvage_pct: Amount;
  cost_account_id: string;
  accum_account_id: string;
  expense_account_id: string;
  cip_account_id: string;
  gain_account_id: string | null;
  loss_account_id: string | null;
  tax_group: string | null;
};
/** The rules by which the assets of one kind are depreciated and posted. */
export type FaCategory = FaCategoryInput & {
  id: string;
  /** In the list only. */
  asset_count?: number;
};

const PATH = '/fixed-assets/categories';
/** The inactive ones too. */
export const fetchFaCategories = (signal?: AbortSignal) =>
  api<FaCategory[]>(`${PATH}?include_inactive=true`, { signal });
export const fetchFaCategory = (id: string) => api<FaCategory>(`${PATH}/${pathId(id)}`);

const createFaCategory = createsRecord({
  kind: 'asset_category',
  of: (_: FaCategoryInput) => 'all',
  list: (_, signal) => fetchFaCategories(signal),
  same: sameFields,
  name: ({ code, name }) => `${code} · ${name}`,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveFaCategory = savesRecord(createFaCategory, (id, body) => put<unknown>(`${PATH}/${pathId(id)}`, body));
