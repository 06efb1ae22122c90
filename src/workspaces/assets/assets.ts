import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import type { Tone } from '@/ui/theme';
import type { Disposal } from './disposals';

export const FA_STATUSES = ['draft', 'not_in_use', 'in_use', 'paused', 'sold', 'written_off'] as const;
export type FaStatus = (typeof FA_STATUSES)[number];
export const STATUS_TONE: Record<FaStatus, Tone> = {
  draft: 'grey',
  not_in_use: 'orange',
  in_use: 'green',
  paused: 'blue',
  sold: 'grey',
  written_off: 'grey',
};
/** In these an asset can still be moved, changed and disposed of. */
export const WORKING: readonly FaStatus[] = ['in_use', 'paused', 'not_in_use'];

export type FaMethod = 'straight_line' | 'declining';
export type FaStandard = 'numss' | 'ifrs';

/** A card as the register lists it. Amounts are manats, a month is a text that begins with YYYY-MM. */
export type FaRow = {
  id: string;
  asset_no: string;
  name: string;
  status: FaStatus;
  category?: string | null;
  category_en?: string | null;
  category_ru?: string | null;
  serial_no?: string | null;
  vin?: string | null;
  plate_no?: string | null;
  location?: string | null;
  responsible?: string | null;
  commissioning_date?: string | null;
  depreciation_start?: string | null;
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
};

export type ScheduleStatus = 'planned' | 'partial' | 'posted';
export type FaSchedule = {
  /** 0 without a plan. */
  months_count: number;
  total: Amount;
  years: {
    year: number;
    months: number;
    status: ScheduleStatus;
    amount: Amount;
    /** Both at the end of the year. */
    accumulated: Amount;
    nbv: Amount;
  }[];
  months: { period: string; amount: Amount; nbv: Amount; status: ScheduleStatus }[];
};

/** What has happened to a card. `before` and `after` hold what it has changed. */
export type FaEvent = {
  id: string;
  type: string;
  date: string;
  note?: string | null;
  user?: string | null;
  journal_entry_id?: string | null;
  doc_no?: string | null;
  before?: Record<string, unknown> | null;
  after?: Record<string, unknown> | null;
};

type EntryLink = { id: string; doc_no?: string | null };
export type FixedAsset = FaRow & {
  category_id: string;
  tax_group?: string | null;
  /** How many like units the card stands for. */
  quantity: number;
  supplier_id?: string | null;
  supplier?: string | null;
  location_id?: string | null;
  responsible_employee_id?: string | null;
  cost_center_id?: string | null;
  cost_center?: string | null;
  expense_account_id?: string | null;
  expense_account?: string | null;
  /** Its own account, in place of its category's. */
  expense_account_overridden: boolean;
  offset_account?: string | null;
  acquisition_date?: string | null;
  source: string;
  split_from?: { asset_no: string } | null;
  property_tax_exempt: boolean;
  ic_transfers: {
    id: string;
    direction: 'out' | 'in';
    doc_no: string;
    company: string;
    counterpart_asset_no?: string | null;
  }[];
  note?: string | null;
  /** The card comes from the former list of tax assets. */
  legacy_tax_asset_id?: string | null;
  salvage: Amount;
  /** In percent, while the salvage value follows the category. */
  salvage_pct_category?: Amount | null;
  useful_life_months: number;
  method: FaMethod;
  opening_accumulated: Amount;
  monthly: Amount;
  revaluation_reserve: Amount;
  impairment_loss: Amount;
  accounting_standard: FaStandard;
  paused_from?: string | null;
  acquisition_entry?: EntryLink | null;
  commission_entry?: EntryLink | null;
  schedule: FaSchedule;
  /** The oldest first. */
  events: FaEvent[];
  disposals: Pick<Disposal, 'id' | 'kind' | 'doc_no' | 'date' | 'amount_incl_vat' | 'customer' | 'status'>[];
};

const PATH = '/fixed-assets/assets';
/** The path of one card, and what is done with it: `assetAt(id, '/split')`. */
export const assetAt = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

export type FaFilter = {
  q?: string;
  /** "active", a status, or nothing for all. */
  status?: string;
  category_id?: string;
  location_id?: string;
  responsible_id?: string;
  acquired_from?: string;
  acquired_to?: string;
};
/** The server wants the status also when it is empty; the workbook takes the same. */
export function registerQuery({ q, status = '', ...more }: FaFilter) {
  const rest = query(more).slice(1);
  const search = q?.trim() ? `${query({ q: q.trim() })}&` : '?';
  return `${search}status=${encodeURIComponent(status)}${rest && `&${rest}`}`;
}
/** All that fit, in one answer. */
export const fetchFaAssets = (filter: FaFilter, signal?: AbortSignal) =>
  api<FaRow[]>(PATH + registerQuery(filter), { signal });
export const registerExcel = (filter: FaFilter) => `${PATH}/export.xlsx${registerQuery(filter)}`;

export const fetchFaAsset = (id: string, signal?: AbortSignal) => api<FixedAsset>(assetAt(id), { signal });
/** Fails with 404 when no label carries the token. */
export const fetchAssetByQr = (token: string) => api<FixedAsset>(`${PATH}/by-qr/${pathId(token)}`);

/** The token of a label: from its link, or the text itself. */
export const qrToken = (text: string) => /\/qr\/([A-Za-z0-9_-]+)/.exec(text)?.[1] ?? text.trim();

/** The labels of these cards on paper. `origin`: where the company's web pages lie, to which the codes lead. */
export const labelsPath = (ids: readonly string[], origin: string) =>
  `${PATH}/labels.pdf?ids=${ids.map(pathId).join()}&base=${encodeURIComponent(origin)}`;

const MOST_LABELS = 100; // more make an address that many servers refuse
/** The labels of any number of cards, in as many files as it takes. */
export const labelFiles = (ids: readonly string[], origin: string) =>
  Array.from({ length: Math.ceil(ids.length / MOST_LABELS) }, (_, i) => ({
    path: labelsPath(ids.slice(i * MOST_LABELS, (i + 1) * MOST_LABELS), origin),
    name: i === 0 ? 'qr-labels.pdf' : `qr-labels-${i + 1}.pdf`,
  }));

type Described = {
  name: string;
  serial_no: string | null;
  vin: string | null;
  plate_no: string | null;
  supplier_id: string | null;
  /** Null: the category's. */
  expense_account_id: string | null;
  cost_center_id: string | null;
  note: string | null;
  property_tax_exempt: boolean;
};
export type NewAsset = Described & {
  category_id: string;
  cost: string;
  salvage: string | null;
  useful_life_months: number | null;
  acquisition_date: string;
  offset_account_id: string | null;
  location_id: string | null;
  responsible_employee_id: string | null;
  quantity: number;
};
/** Cards of a category by their name, whatever has become of them. */
export const sameNamed = ({ id, q }: { id: string; q: string }, signal: AbortSignal) =>
  fetchFaAssets({ q, category_id: id }, signal);

export const createFaAsset = createsRecord({
  kind: 'fixed_asset',
  forOne: true,
  of: ({ category_id, name }: NewAsset) => ({ id: category_id, q: name }),
  list: sameNamed,
  same: (card, { name, cost, serial_no }) => sameFields(card, { name, cost, serial_no }),
  name: ({ asset_no, name }) => `${asset_no} · ${name}`,
  send: (body, signal) => post<FixedAsset>(PATH, body, { signal }),
});
export const editFaAsset = (id: string, body: Described) => put<unknown>(assetAt(id), body);
