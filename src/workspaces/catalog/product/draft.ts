import type { ProductRecord } from '@/core/catalog';
import { toLocalDateTime } from '@/ui/days';
import {
  dec,
  dotted,
  isBadCost,
  isBadMoney,
  isBadNumber,
  isNoPercent,
  num,
  numberOf,
  roundMoney,
  sendDec,
} from '@/ui/numbers';
import { orNull } from '@/ui/orNull';

export const ITEM_TYPES = ['stock', 'non_stock', 'service', 'asset'] as const;
export type ItemType = (typeof ITEM_TYPES)[number];

/** The product as its card shows it: texts as typed, ids of what was chosen. */
export type ProductDraft = {
  name_az: string;
  name_ru: string;
  barcode: string;
  extra_barcodes: string[];
  category_id: string | null;
  brand_id: string | null;
  uom_id: string | null;
  preferred_supplier_id: string | null;
  sale_price: string;
  cost: string;
  vat_rate: string;
  net_weight_kg: string;
  item_type: ItemType;
  fa_category_id: string | null;
  alt_on: boolean;
  alt_uom_id: string | null;
  alt_factor: string;
  alt_sale_price: string;
  sold_by_weight: boolean;
  plu_code: string;
  scale_product_code: string;
  scale_label_name: string;
  scale_department: string;
  shelf_life_days: string;
  active_for_scale: boolean;
  promo_price: string;
  promo_from: string;
  promo_until: string;
  reorder_threshold: string;
  reorder_qty: string;
  track_batches: boolean;
  active: boolean;
  tax_code: string;
  currency_code: string | null;
  location_prices: Record<string, string>;
};

export const newDraft = (barcode = ''): ProductDraft => ({
  name_az: '',
  name_ru: '',
  barcode,
  extra_barcodes: [],
  category_id: null,
  brand_id: null,
  uom_id: null,
  preferred_supplier_id: null,
  sale_price: '0',
  cost: '',
  vat_rate: '18',
  net_weight_kg: '',
  item_type: 'stock',
  fa_category_id: null,
  alt_on: false,
  alt_uom_id: null,
  alt_factor: '',
  alt_sale_price: '',
  sold_by_weight: false,
  plu_code: '',
  scale_product_code: '',
  scale_label_name: '',
  scale_department: '',
  shelf_life_days: '',
  active_for_scale: false,
  promo_price: '',
  promo_from: '',
  promo_until: '',
  reorder_threshold: '',
  reorder_qty: '',
  track_batches: false,
  active: true,
  tax_code: '',
  currency_code: null,
  location_prices: {},
});

type Unit = { id: string; code: string };

export function productDraft(r: ProductRecord, units: readonly Unit[]): ProductDraft {
  const text = (value: unknown) => (value === null || value === undefined ? '' : String(value));
  const id = (value: unknown) => (value ? String(value) : null);
  const prices = (r.location_prices ?? []) as { location_id: string; sale_price: unknown }[];
  return {
    name_az: r.name_az,
    name_ru: text(r.name_ru),
    barcode: text(r.barcode),
    extra_barcodes: [...((r.extra_barcodes ?? []) as string[])],
    category_id: id(r.category_id),
    brand_id: id(r.brand_id),
    uom_id: id(r.uom_id) ?? units.find((u) => u.code === r.unit)?.id ?? null,
    preferred_supplier_id: id(r.preferred_supplier_id),
    sale_price: dec(r.sale_price) || '0',
    cost: dec(r.cost_price),
    vat_rate: dec(r.vat_rate) || '18',
    net_weight_kg: dec(r.net_weight_kg),
    item_type: (r.item_type as ItemType) || 'stock',
    fa_category_id: id(r.fa_category_id),
    alt_on: Boolean(r.alt_uom_id),
    alt_uom_id: id(r.alt_uom_id),
    alt_factor: dec(r.alt_factor),
    alt_sale_price: dec(r.alt_sale_price),
    sold_by_weight: Boolean(r.sold_by_weight),
    plu_code: text(r.plu_code),
    scale_product_code: text(r.scale_product_code),
    scale_label_name: text(r.scale_label_name),
    scale_department: text(r.scale_department),
    shelf_life_days: text(r.shelf_life_days),
    active_for_scale: Boolean(r.active_for_scale),
    promo_price: dec(r.promo_price),
    promo_from: toLocalDateTime(text(r.promo_from)),
    promo_until: toLocalDateTime(text(r.promo_until)),
    reorder_threshold: dec(r.reorder_threshold),
    reorder_qty: dec(r.reorder_qty),
    track_batches: Boolean(r.track_batches),
    active: Boolean(r.active),
    tax_code: text(r.tax_code),
    currency_code: id(r.currency_code),
    location_prices: Object.fromEntries(prices.map((p) => [p.location_id, dec(p.sale_price)])),
  };
}

/** True when a figure would be lost: something typed for it is no number. A sale price of a lone point is a 0. */
export function hasBadNumber(d: ProductDraft, setsCost: boolean): boolean {
  const money = [d.promo_price, ...Object.values(d.location_prices)];
  if (d.sale_price.trim() !== '.') money.push(d.sale_price);
  if (d.alt_on) money.push(d.alt_sale_price);
  if (isBadMoney(...money) || (setsCost && isBadCost(d.cost)) || isNoPercent(d.vat_rate)) return true;
  return isBadNumber(d.net_weight_kg, d.reorder_threshold, d.reorder_qty);
}

/** The card as the server takes it. */
function recordOf(d: ProductDraft, units: readonly Unit[]) {
  const alt = d.alt_on && d.alt_uom_id !== null;
  const { alt_on: _, cost: __, ...rest } = d;
  return {
    ...rest,
    name_az: d.name_az.trim(),
    name_ru: orNull(d.name_ru),
    barcode: orNull(d.barcode),
    extra_barcodes: d.extra_barcodes.map((code) => code.trim()).filter(Boolean),
    unit: units.find((u) => u.id === d.uom_id)?.code ?? 'pcs',
    sale_price: numberOf(d.sale_price),
    vat_rate: numberOf(d.vat_rate, 18, 18),
    net_weight_kg: sendDec(d.net_weight_kg),
    fa_category_id: d.item_type === 'asset' ? d.fa_category_id : null,
    alt_uom_id: alt ? d.alt_uom_id : null,
    alt_factor: alt ? sendDec(d.alt_factor) : null,
    alt_sale_price: alt ? sendDec(d.alt_sale_price) : null,
    plu_code: orNull(d.plu_code),
    scale_product_code: orNull(d.scale_product_code),
    scale_label_name: d.sold_by_weight ? orNull(d.scale_label_name) : null,
    scale_department: d.sold_by_weight ? orNull(d.scale_department) : null,
    shelf_life_days: d.sold_by_weight && d.shelf_life_days ? Number(d.shelf_life_days) : null,
    active_for_scale: d.sold_by_weight && d.active_for_scale,
    promo_price: sendDec(d.promo_price),
    promo_from: d.promo_from || null,
    promo_until: d.promo_until || null,
    reorder_threshold: sendDec(d.reorder_threshold),
    reorder_qty: sendDec(d.reorder_qty),
    tax_code: orNull(d.tax_code),
    location_prices: Object.entries(d.location_prices)
      .filter(([, price]) => price.trim() !== '')
      .map(([location_id, price]) => ({ location_id, sale_price: dotted(price) })),
  };
}

/** An update of a product starts from the server's record, where these are missing. */
const ALWAYS = ['alt_uom_id', 'alt_factor', 'alt_sale_price'];

/**
 * What is sent of the card. Of a product that exists only what differs from `there`, its newest record, goes. The card has
 * the prices of those places only that were typed.
 */
export function productBody(d: ProductDraft, there: ProductDraft | null, units: readonly Unit[], setsCost: boolean) {
  const record = recordOf({ ...d, location_prices: { ...there?.location_prices, ...d.location_prices } }, units);
  const before: Record<string, unknown> = there ? recordOf(there, units) : {};
  const changed = Object.entries(record).filter(
    ([field, value]) => !there || ALWAYS.includes(field) || JSON.stringify(value) !== JSON.stringify(before[field]),
  );
  const newCost = setsCost && d.cost.trim() !== '' && d.cost !== there?.cost;
  return { ...Object.fromEntries(changed), cost_price: newCost ? numberOf(d.cost) : null }; // null leaves it as it is
}

type Message =
  | 'plu_not_numeric'
  | 'plu_required'
  | 'scale_price_required'
  | 'scale_inactive_non_weight'
  | 'promo_dates_invalid'
  | 'promo_above_sale'
  | 'reorder_negative'
  | 'reorder_target_below';

export function weighedFault(d: ProductDraft): Message | null {
  const plu = d.plu_code.trim();
  if (/\D/.test(plu)) return 'plu_not_numeric';
  if (d.sold_by_weight && !plu) return 'plu_required';
  if (d.sold_by_weight && !(num(d.sale_price) > 0)) return 'scale_price_required';
  return !d.sold_by_weight && d.active_for_scale ? 'scale_inactive_non_weight' : null;
}

export function promoFault(d: ProductDraft): Message | null {
  if (d.promo_from && d.promo_until && d.promo_from > d.promo_until) return 'promo_dates_invalid';
  return num(d.promo_price) > num(d.sale_price) ? 'promo_above_sale' : null;
}

export function reorderFault(d: ProductDraft): Message | null {
  const [point, target] = [d.reorder_threshold, d.reorder_qty];
  if ([point, target].some((text) => text.trim() !== '' && !(num(text) >= 0))) return 'reorder_negative';
  return num(target) < num(point) ? 'reorder_target_below' : null;
}

/** What one second unit costs when it has no price of its own. */
export function automaticPrice(d: ProductDraft): number | null {
  const [price, factor] = [num(d.sale_price), num(d.alt_factor)];
  return price > 0 && factor > 0 ? roundMoney(price * factor) : null;
}

export const altIncomplete = (d: ProductDraft) => d.alt_on && (d.alt_uom_id === null || !(num(d.alt_factor) > 0));
