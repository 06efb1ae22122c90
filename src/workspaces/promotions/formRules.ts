import { isBadMoney, numberOf } from '@/ui/numbers';
import type { Promotion } from '@/workspaces/pos/till';
import { ofProducts, type PromoType, type PromotionInput, productsOf, toInput } from './promotions';

/** What stands in the form. Numbers are the typed texts; an end of the period that is open is empty. */
export type PromotionFormValues = {
  name: string;
  promo_type: PromoType;
  product_ids: string[];
  category_id: string | null;
  code: string;
  discount_pct: string;
  bogo_buy_qty: string;
  bogo_get_qty: string;
  spend_threshold: string;
  free_product_id: string | null;
  free_product_qty: string;
  starts_at: string;
  ends_at: string;
  active: boolean;
};

export const BLANK: PromotionFormValues = {
  name: '',
  promo_type: 'product',
  product_ids: [],
  category_id: null,
  code: '',
  discount_pct: '10',
  bogo_buy_qty: '2',
  bogo_get_qty: '1',
  spend_threshold: '50',
  free_product_id: null,
  free_product_qty: '1',
  starts_at: '',
  ends_at: '',
  active: true,
};

export function fromExisting(promotion: Promotion): PromotionFormValues {
  const stored = toInput(promotion);
  return {
    ...stored,
    product_ids: productsOf(promotion),
    code: stored.code ?? '',
    discount_pct: String(stored.discount_pct ?? BLANK.discount_pct),
    bogo_buy_qty: String(stored.bogo_buy_qty ?? BLANK.bogo_buy_qty),
    bogo_get_qty: String(stored.bogo_get_qty ?? BLANK.bogo_get_qty),
    spend_threshold: String(stored.spend_threshold ?? BLANK.spend_threshold),
    free_product_qty: String(stored.free_product_qty),
    starts_at: stored.starts_at ?? '',
    ends_at: stored.ends_at ?? '',
  };
}

/** Nothing reads as 0, and what is no number fails every comparison. */
const read = (text: string) => numberOf(text, 0, Number.NaN);
const whole = (text: string) => Math.trunc(read(text));

const byProduct = (kind: PromoType) => kind === 'product' || kind === 'bogo';
const byCategory = (kind: PromoType) => kind === 'category' || kind === 'bogo';
export const hasPct = (kind: PromoType) => kind === 'product' || kind === 'category' || kind === 'coupon';

export const isOverPct = (text: string): boolean => read(text) > 100;
export const isWrongWindow = ({ starts_at, ends_at }: PromotionFormValues): boolean =>
  starts_at !== '' && ends_at !== '' && ends_at < starts_at;

export function canSave(values: PromotionFormValues): boolean {
  if (!values.name.trim() || isWrongWindow(values)) return false;
  const validPct = read(values.discount_pct) > 0 && read(values.discount_pct) <= 100;
  const hasProducts = values.product_ids.length > 0;
  switch (values.promo_type) {
    case 'product':
      return hasProducts && validPct;
    case 'category':
      return values.category_id !== null && validPct;
    case 'coupon':
      return values.code.trim() !== '' && validPct;
    case 'bogo':
      return (
        (hasProducts || values.category_id !== null) && read(values.bogo_buy_qty) >= 1 && read(values.bogo_get_qty) >= 1
      );
    case 'spend_free':
      return (
        read(values.spend_threshold) > 0 &&
        !isBadMoney(values.spend_threshold) &&
        values.free_product_id !== null &&
        read(values.free_product_qty) >= 1
      );
    default:
      return false;
  }
}

/** Only what the chosen kind is about is sent; the rest stays in the form. */
export function toPayload(values: PromotionFormValues): PromotionInput {
  const kind = values.promo_type;
  const isBogo = kind === 'bogo';
  const isGift = kind === 'spend_free';
  return {
    name: values.name.trim(),
    promo_type: kind,
    ...ofProducts(byProduct(kind) ? values.product_ids : []),
    category_id: byCategory(kind) ? values.category_id : null,
    code: kind === 'coupon' ? values.code.trim() || null : null,
    discount_pct: hasPct(kind) ? read(values.discount_pct) : null,
    bogo_buy_qty: isBogo ? whole(values.bogo_buy_qty) : null,
    bogo_get_qty: isBogo ? whole(values.bogo_get_qty) : null,
    spend_threshold: isGift ? read(values.spend_threshold) : null,
    free_product_id: isGift ? values.free_product_id : null,
    free_product_qty: isGift ? whole(values.free_product_qty) : 1,
    starts_at: values.starts_at || null,
    ends_at: values.ends_at || null,
    active: values.active,
  };
}
