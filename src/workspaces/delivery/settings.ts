import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { numberOf } from '@/ui/numbers';

/** The company's rules for deliveries and wholesale prices. Each screen sends only the fields it edits. */
export type DeliverySettings = {
  warehouse_location_id: string | null;
  default_markup_pct: string;
  price_rounding: string;
  wholesale_stale_days: number;
  wholesale_safety_margin: string;
  store_phone: string | null;
  default_delivery_fee: string;
  avg_speed_kmh: string;
  stop_minutes: number;
  warehouse_lat: string | null;
  warehouse_lng: string | null;
  auto_plan: boolean;
  route_return_to_warehouse: boolean;
  gps_interval_s: number;
  location_lost_min: number;
  /** Distances follow real roads. */
  road_routing: boolean;
};

const PATH = '/delivery/settings';
export const fetchDeliverySettings = () => api<DeliverySettings>(PATH);
export const saveDeliverySettings = (change: Partial<DeliverySettings>) => put<DeliverySettings>(PATH, change);

/** Nothing typed is 0, which some fields allow. */
export const typedNumber = (text: string) => numberOf(text, 0, Number.NaN);
export const isWhole = (n: number, lo: number, hi = Number.POSITIVE_INFINITY) =>
  Number.isInteger(n) && n >= lo && n <= hi;
export const isSpeed = (n: number) => n > 0 && n <= 200;

export type MarkupRule = {
  id: string;
  scope: 'category' | 'product';
  target_name: string | null;
  product_id?: string | null;
  category_id?: string | null;
  markup_pct: string;
  /** Null: as usual. */
  rounding: string | null;
};
export type MarkupRules = { default_markup_pct: string; price_rounding: string; rules: MarkupRule[] };
export type NewMarkupRule = Pick<MarkupRule, 'scope' | 'markup_pct' | 'rounding'> & {
  product_id: string | null;
  category_id: string | null;
};

const RULES = '/wholesale/markup-rules';
export const fetchMarkupRules = (signal?: AbortSignal) => api<MarkupRules>(RULES, { signal });
const targetOf = (rule: Pick<MarkupRule, 'product_id' | 'category_id'>) => rule.product_id ?? rule.category_id;
export const saveMarkupRule = createsRecord({
  kind: 'markup_rule',
  of: (rule: NewMarkupRule) => targetOf(rule) ?? '',
  list: async (_, signal) => (await fetchMarkupRules(signal)).rules,
  same: (there, rule) =>
    (targetOf(there) ?? targetOf(rule)) === targetOf(rule) &&
    there.scope === rule.scope &&
    Number(there.markup_pct) === Number(rule.markup_pct) &&
    numberOf(there.rounding, -1) === numberOf(rule.rounding, -1),
  send: (rule, signal) => post<MarkupRule>(RULES, rule, { signal }),
});
export const deleteMarkupRule = changesState({
  kind: 'markup_rule_delete',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchMarkupRules(signal)).rules.some((rule) => rule.id === id),
  reached: (isThere) => !isThere,
  send: (id, signal) => del<void>(`${RULES}/${pathId(id)}`, undefined, { signal }),
});
