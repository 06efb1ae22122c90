import { api, fetchAllPages, type PageResult, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import type { Tone } from '@/ui/theme';
import type { Promotion } from '@/workspaces/pos/till';

const PATH = '/promotions';
const PAGE = 30;

export const PROMO_TYPES = ['product', 'category', 'coupon', 'bogo', 'spend_free'] as const;
export type PromoType = (typeof PROMO_TYPES)[number];

/** What a save sends. */
export type PromotionInput = {
  name: string;
  promo_type: PromoType;
  /** The only product, when there is exactly one. */
  product_id: string | null;
  product_ids: string[];
  category_id: string | null;
  code: string | null;
  discount_pct: number | null;
  bogo_buy_qty: number | null;
  bogo_get_qty: number | null;
  spend_threshold: number | null;
  free_product_id: string | null;
  free_product_qty: number;
  starts_at: string | null;
  ends_at: string | null;
  active: boolean;
};

export type PromoStatus = 'active' | 'scheduled' | 'expired' | 'inactive';

export const PROMO_STATUS_TONE: Record<PromoStatus, Tone> = {
  active: 'green',
  scheduled: 'blue',
  expired: 'grey',
  inactive: 'grey',
};
export const PROMO_TYPE_TINT: Record<PromoType, Tone> = {
  product: 'blue',
  category: 'purple',
  coupon: 'orange',
  bogo: 'green',
  spend_free: 'pink',
};

/** On a day given as YYYY-MM-DD. */
export function promoStatus({ active, starts_at, ends_at }: Promotion, today: string): PromoStatus {
  if (!active) return 'inactive';
  if (starts_at && starts_at > today) return 'scheduled';
  return ends_at && ends_at < today ? 'expired' : 'active';
}

export const productsOf = ({ product_ids, product_id }: Promotion): string[] =>
  product_ids?.length ? product_ids : product_id ? [product_id] : [];

/** The single product of a list beside the list itself, as the server keeps both. */
export const ofProducts = (product_ids: string[]) => ({
  product_id: product_ids.length === 1 ? product_ids[0] : null,
  product_ids,
});

const number = (value: number | string | null | undefined) => (value == null ? null : Number(value));

/** A promotion as it stands, to be sent back. */
export const toInput = (promotion: Promotion): PromotionInput => ({
  name: promotion.name,
  promo_type: promotion.promo_type,
  ...ofProducts(productsOf(promotion)),
  category_id: promotion.category_id ?? null,
  code: promotion.code ?? null,
  discount_pct: number(promotion.discount_pct),
  bogo_buy_qty: promotion.bogo_buy_qty ?? null,
  bogo_get_qty: promotion.bogo_get_qty ?? null,
  spend_threshold: number(promotion.spend_threshold),
  free_product_id: promotion.free_product_id ?? null,
  free_product_qty: promotion.free_product_qty ?? 1,
  starts_at: promotion.starts_at ?? null,
  ends_at: promotion.ends_at ?? null,
  active: promotion.active,
});

// ---------------------------------------------------------------- server calls

export const listPromotions = (q: string, offset = 0, limit = PAGE) =>
  api<PageResult<Promotion>>(`${PATH}${query({ limit, offset, q: q.trim() })}`);

export const fetchPromotion = (id: string) => api<Promotion>(`${PATH}/${pathId(id)}`);

const createPromotion = createsRecord({
  kind: 'promotion',
  of: (_: PromotionInput) => 'all',
  list: () => fetchAllPages<Promotion>(PATH),
  same: (promotion, input) => JSON.stringify(toInput(promotion)) === JSON.stringify(input),
  send: (input, signal) => post<Promotion>(PATH, input, { signal }),
});

/** A stored one sent again says the same, so a lost answer does no harm. */
export const savePromotion = savesRecord(createPromotion, (id, input) =>
  put<Promotion>(`${PATH}/${pathId(id)}`, input),
);

export type PromotionReportRow = {
  id: string;
  name: string;
  promo_type: PromoType;
  discount_pct: number | string | null;
  times_used: number;
  total_discount: number | string | null;
  status: PromoStatus;
};

export const fetchPromotionsReport = () => api<PromotionReportRow[]>(`${PATH}/report`);
