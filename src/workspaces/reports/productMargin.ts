import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, sameGoods } from '@/core/booked';
import { pathId } from '@/core/paths';
import { lookNow } from '@/core/sendOnce';
import { sharedAnswer } from '@/ui/sharedAnswer';
import { fetchPurchaseOrder, fetchPurchaseOrders } from '@/workspaces/purchasing/orders';
import type { ReportDays } from './days';
import { reportPath, reportQuery } from './query';

// What each product sold, cost and earned, and what the server advises to do about it.

/** In the order in which they are offered. */
export const PM_ACTIONS = [
  'reorder',
  'focus',
  'raise_margin',
  'promote',
  'reduce',
  'loss',
  'check_drop',
  'check_price',
  'dead',
] as const;
export type PmAction = (typeof PM_ACTIONS)[number];
export const PM_CHANNELS = ['pos', 'order', 'delivery', 'deposit'] as const;
export const PM_COMPARISONS = ['prev', 'yoy', 'none'] as const;
export const PM_GROUPINGS = ['product', 'category', 'brand'] as const;
export type PmGrouping = (typeof PM_GROUPINGS)[number];
/** By how much is earned and how much is sold. */
export type PmClass = 'star' | 'volume' | 'potential' | 'weak';

/** What is missing, null or empty stands for all. */
export type PmFilter = ReportDays & {
  compare: (typeof PM_COMPARISONS)[number];
  location_id?: string | null;
  category_id?: string | null;
  brand_id?: string | null;
  rep_id?: string | null;
  channel?: (typeof PM_CHANNELS)[number] | null;
  customer_group?: string | null;
  search?: string;
};
const asked = (f: PmFilter) => ({
  date_from: f.date_from,
  date_to: f.date_to,
  compare: f.compare,
  location_id: f.location_id,
  category_id: f.category_id,
  brand_id: f.brand_id,
  rep_id: f.rep_id,
  channel: f.channel,
  customer_group: f.customer_group,
  search: f.search,
});

type Choice = { id: string; name: string };
export type PmOptions = {
  /** The user may see what goods cost. */
  with_cost: boolean;
  can_settings: boolean;
  /** May order goods from the report. */
  can_po: boolean;
  locations: Choice[];
  categories: Choice[];
  brands: Choice[];
  reps: Choice[];
  customer_groups: string[];
};
const PATH = '/reports/product-margin';
const fetchPmOptions = () => api<PmOptions>(`${PATH}/options`);
/** One that did not come is asked for again when a screen of the report gains the focus. */
export const pmOptions = sharedAnswer(fetchPmOptions, { renews: 60_000, personal: true });

/** Costs and margins are missing for who may not see them. */
export type PmRow = {
  product_id: string;
  name: string;
  category: string | null;
  abc?: string | null;
  group?: PmClass | null;
  /** Without gifts. */
  qty: Amount;
  sales: Amount;
  cost?: Amount | null;
  margin?: Amount | null;
  margin_pct?: Amount | null;
  /** Of what all products that earn something have earned; null for one sold at a loss. */
  share?: Amount | null;
  gift_qty: Amount;
  /** Of the sales, against the period compared with. */
  change_pct: Amount | null;
  is_new: boolean;
  /** In stock and not sold. */
  dead: boolean;
  action?: PmAction | '' | null;
  suggested_qty?: Amount | null;
  /** How long the stock lasts. */
  days_left: number | null;
  last_sale: string | null;
  /** Null when the product has been sold for too short a time. */
  forecast_qty: Amount | null;
};
/** `products` are ids. Null are the products without a category or brand. */
export type PmGroup = Pick<PmRow, 'qty' | 'sales' | 'margin' | 'margin_pct' | 'share' | 'change_pct'> & {
  id: string | null;
  name: string | null;
  products: string[];
};
export type PmSummary = {
  with_cost: boolean;
  compare_from?: string | null;
  compare_to?: string | null;
  kpi: Pick<PmRow, 'qty' | 'sales' | 'cost' | 'margin' | 'margin_pct'> & { products?: number; customers?: number };
  change_pct: Amount | null;
  prev?: Pick<PmRow, 'margin' | 'margin_pct'> | null;
  /** All products, the idle ones too. */
  rows: PmRow[];
  groups?: PmGroup[];
  forecast_month: string;
  forecast_total: { qty: Amount; sales: Amount; margin?: Amount | null };
  action_counts: Partial<Record<PmAction, number>>;
};
export const fetchPmSummary = (filter: PmFilter, group_by: PmGrouping) =>
  api<PmSummary>(`${reportPath(PATH, asked(filter))}&group_by=${group_by}`);
export const pmExcel = (filter: PmFilter, group_by: PmGrouping, tab: string) =>
  `${PATH}.xlsx?${reportQuery(asked(filter))}&group_by=${group_by}&tab=${tab}`;

export type PmSaleLine = {
  /** "return", or it is a sale. */
  kind: string;
  doc_id: string;
  doc_no: string | null;
  date: string;
  sale_id: string | null;
  /** Null at the till. */
  customer: string | null;
  channel: string;
  user: string | null;
  is_gift: boolean;
  qty: Amount;
  /** In the product's own unit. */
  base_qty?: Amount | null;
  unit_price: Amount;
  discount_pct: Amount | null;
  sales: Amount;
  cost?: Amount | null;
  margin?: Amount | null;
};
export type PmDetail = {
  with_cost: boolean;
  product: { name: string };
  /** Null when nothing was sold. */
  row:
    | (Pick<PmRow, 'sales' | 'change_pct' | 'margin' | 'margin_pct' | 'qty' | 'gift_qty' | 'group' | 'abc'> & {
        ret_qty: Amount;
        customers: number;
      })
    | null;
  /** `open`: the month is not over yet. */
  months: { month: string; open: boolean; qty: Amount; sales: Amount }[];
  forecast: { month: string; qty: Amount | null; sales: Amount | null; margin?: Amount | null };
  stock: {
    on_hand: Amount;
    /** Sold a day. */
    daily: Amount;
    lead_days: number;
    days_left: number | null;
    /** It runs short. */
    low: boolean;
    open_po: Amount;
    suggested: Amount;
    /** "daily" without a forecast. */
    basis: string;
    /** How the server comes to what it suggests. */
    formula: string;
    safety_days: number;
  };
  customers: {
    customer_id: string | null;
    name: string | null;
    last: string | null;
    sales: Amount;
    qty: Amount;
    margin?: Amount | null;
  }[];
  /** They bought it in the three months before, and not in this period. */
  lost_customers: { customer_id: string; name: string; last: string; qty: Amount }[];
  lines: PmSaleLine[];
};
const one = (id: string, end = '') => `${PATH}/products/${pathId(id)}${end}`;
export const fetchPmDetail = (id: string, filter: PmFilter) => api<PmDetail>(reportPath(one(id), asked(filter)));

// ---------------------------------------------------------------- what is done about it

/** Without a supplier the server takes the product's own, and refuses with "no_supplier" when it has none. */
type Draft = { product_id: string; qty: Amount; supplier_id?: string };
const fetchDrafts = async (signal: AbortSignal) =>
  (await fetchPurchaseOrders(signal)).filter(({ status }) => status === 'draft');
const order = createsRecord({
  kind: 'margin_order',
  of: ({ product_id }: Draft) => product_id,
  list: (_, signal) => fetchDrafts(signal),
  same: async ({ id }, { supplier_id, ...line }, signal) => {
    const there = await fetchPurchaseOrder(id, signal);
    return (!supplier_id || there.supplier_id === supplier_id) && sameGoods(there.lines, [line]);
  },
  send: ({ product_id, ...body }, signal) =>
    post<{ po_id: string; doc_no: string | null }>(one(product_id, '/draft-po'), body, { signal }),
});
/** Makes a draft of a purchase order. */
export async function orderProduct(product_id: string, qty: Amount, supplier_id?: string) {
  const made = await order({ product_id, qty, ...(supplier_id !== undefined && { supplier_id }) });
  return { id: 'po_id' in made ? made.po_id : made.id, doc_no: made.doc_no ?? null };
}
/** The drafts that have the product already. */
export const fetchDraftsWith = (product_id: string) =>
  lookNow(async (signal) => {
    const orders = await Promise.all((await fetchDrafts(signal)).map(({ id }) => fetchPurchaseOrder(id, signal)));
    return orders.filter(({ lines }) => lines.some((line) => line.product_id === product_id));
  });

/** Customers who are called already are skipped, so that it may be sent again. */
export const makeCallList = (product_id: string, customer_ids: readonly string[]) =>
  post<{ created: number; skipped: number }>(one(product_id, '/call-list'), { customer_ids });

// ---------------------------------------------------------------- what the advice goes by

/** Fields that the app doesn't know go back as they came. */
export type PmSettings = Record<'abc_a' | 'abc_b' | 'lead_days' | 'safety_days' | 'drop_pct' | 'dead_days', Amount> & {
  /** In per cent, by the id of the category. */
  category_targets: Record<string, Amount>;
};
export const fetchPmSettings = () => api<PmSettings>(`${PATH}/settings`);
export const savePmSettings = (settings: PmSettings) => put<unknown>(`${PATH}/settings`, settings);
