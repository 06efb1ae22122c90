import type { LocalProduct } from '@/core/catalog';
import { fold } from '@/ui/search';
import type { PosSettings, Promotion } from './till';

export type CartLine = { product: LocalProduct; qty: number };
export type DiscountSpec = { type: 'pct' | 'amt'; value: number };

/** To the cent; exact halves go up. */
export const round2 = (n: number) => Math.round(n * 100) / 100;
const number = (value: unknown) => Number(value ?? 0) || 0;

// ---------------------------------------------------------------- the price of one product

/** Whether the product's own special price holds now. */
export function promoActive({ promo_price, promo_from, promo_until }: LocalProduct): boolean {
  if (promo_price === null || promo_price === undefined) return false;
  const now = Date.now();
  return !(promo_from && Date.parse(promo_from) > now) && !(promo_until && Date.parse(promo_until) < now);
}

/** What product lists show. */
export const effectivePrice = (product: LocalProduct): number =>
  promoActive(product) ? (product.promo_price as number) : product.sale_price;

const covers = (promotion: Promotion, { id, category_id }: LocalProduct) =>
  (promotion.product_id && promotion.product_id === id) ||
  promotion.product_ids?.includes(id) ||
  (promotion.category_id && promotion.category_id === category_id);

// A long list is searched once for each product, not at every change of the cart.
const known = new WeakMap<readonly Promotion[], Map<string, Promotion[]>>();

function promotionsOf(product: LocalProduct, promotions: readonly Promotion[]): Promotion[] {
  const lists = known.get(promotions) ?? new Map<string, Promotion[]>();
  known.set(promotions, lists);
  const key = `${product.id}|${product.category_id}`;
  const found = lists.get(key) ?? promotions.filter((promotion) => covers(promotion, product));
  lists.set(key, found);
  return found;
}

export type Priced = { unit: number; promotionId: string | null };

/** The lowest price that applies. Of equal ones the product's own counts first, then the earlier promotion. */
export function resolvePrice(product: LocalProduct, promotions: readonly Promotion[]): Priced {
  let best: Priced = { unit: round2(effectivePrice(product)), promotionId: null };
  for (const { id, promo_type, discount_pct } of promotionsOf(product, promotions)) {
    const pct = number(discount_pct);
    if ((promo_type !== 'product' && promo_type !== 'category') || pct <= 0) continue;
    const unit = round2(product.sale_price * (1 - pct / 100));
    if (unit < best.unit) best = { unit, promotionId: id };
  }
  return best;
}

/** Buy some, get some free: the best of these promotions. */
export function resolveBogo(product: LocalProduct, qty: number, unit: number, promotions: readonly Promotion[]) {
  let best = { discount: 0, promotionId: null as string | null };
  for (const { id, promo_type, bogo_buy_qty, bogo_get_qty } of promotionsOf(product, promotions)) {
    if (promo_type !== 'bogo') continue;
    const free = bogo_get_qty ?? 1;
    const discount = round2(Math.floor(qty / ((bogo_buy_qty ?? 1) + free)) * free * unit);
    if (discount > best.discount) best = { discount, promotionId: id };
  }
  return best;
}

// ---------------------------------------------------------------- discounts

export function discountAmount(base: number, discount?: DiscountSpec | null): number {
  if (!discount || discount.value <= 0 || base <= 0) return 0;
  return Math.min(base, discount.type === 'pct' ? (base * discount.value) / 100 : discount.value);
}

export function effectivePct(discount: DiscountSpec | null | undefined, base: number): number {
  if (!discount || discount.value <= 0 || base <= 0) return 0;
  return discount.type === 'pct' ? discount.value : Math.min(100, (discount.value / base) * 100);
}

/** The highest discount of a role in percent; null without a limit. */
export function discountCapPct(role: string | null | undefined, settings: PosSettings | null): number | null {
  if (!role || role === 'owner' || !settings) return null;
  const cap = role === 'manager' ? settings.pos_discount_max_pct_manager : settings.pos_discount_max_pct_cashier;
  return Number(cap);
}

const TOLERANCE = 0.01; // percentage points
export const isOverCap = (discount: DiscountSpec | null | undefined, base: number, cap: number | null) =>
  cap !== null && effectivePct(discount, base) > cap + TOLERANCE;

/** The same for a whole sale. Its discounts have been rounded to cents, which must not count against the cashier. */
export function saleOverCap({ subtotal, discountTotal, lines }: SaleTotals, cap: number | null): boolean {
  if (cap === null) return false;
  const most = (base: number) => (base * (cap + TOLERANCE)) / 100;
  return (
    discountTotal > most(subtotal) + 0.005 ||
    lines.some((line) => line.lineDiscount > most(line.gross) + 0.005 * (lines.length + 1))
  );
}

// ---------------------------------------------------------------- the sale

export type TotalsLine = {
  product: LocalProduct;
  qty: number;
  /** After promotions; 0 for a gift. */
  unitPrice: number;
  gross: number;
  ownDiscount: number;
  /** The line's own discount and its share of the sale's. */
  lineDiscount: number;
  lineTotal: number;
  lineVat: number;
  promotionId: string | null;
  giftReasonId: string | null;
};
export type SaleTotals = {
  subtotal: number;
  lineDiscountTotal: number;
  basketDiscountAmt: number;
  birthdayDiscount: number;
  pointsDiscount: number;
  usablePoints: number;
  discountTotal: number;
  vatTotal: number;
  grandTotal: number;
  itemCount: number;
  lines: TotalsLine[];
  spendFree: Promotion[];
};
export type SaleOptions = {
  promotions?: readonly Promotion[];
  gifts?: Readonly<Record<string, string>>;
  birthdayPct?: number;
  pointsToRedeem?: number;
  pointsBalance?: number;
  redeemRate?: number;
};

const NO_PROMOTIONS: readonly Promotion[] = [];
const total = <R>(rows: readonly R[], of: (row: R) => number) => rows.reduce((sum, row) => sum + of(row), 0);

/** Spreads a discount over the lines by their amounts, to the cent; the last line takes what remains. */
function spread(discount: number, nets: readonly number[]): number[] {
  const net = total(nets, (n) => n);
  const shares = nets.map((n) => (net > 0 ? round2((n / net) * discount) : 0));
  const last = shares.length - 1;
  if (last < 0) return shares;
  shares[last] = round2(discount - total(shares.slice(0, last), (n) => n));
  // More than the last line can bear goes to the nearest line before it that has room.
  let over = round2(shares[last] - nets[last]);
  for (let i = last - 1; i >= 0 && over > 0; i--) {
    const moved = Math.min(over, Math.max(0, round2(nets[i] - shares[i])));
    shares[i] = round2(shares[i] + moved);
    shares[last] = round2(shares[last] - moved);
    over = round2(over - moved);
  }
  return shares;
}

/** Prices a whole sale. What comes out is what the customer pays and what the server receives. */
export function saleTotals(
  cart: readonly CartLine[],
  lineDiscounts: Readonly<Record<string, DiscountSpec>> = {},
  basketDiscount: DiscountSpec | null = null,
  options: SaleOptions = {},
): SaleTotals {
  const { promotions = NO_PROMOTIONS, gifts = {}, birthdayPct = 0, pointsToRedeem = 0 } = options;
  const { pointsBalance = 0, redeemRate = 0 } = options;

  const priced = cart.map(({ product, qty }) => {
    const giftReasonId = gifts[product.id] ?? null;
    if (giftReasonId) {
      return { product, qty, unitPrice: 0, gross: 0, own: 0, net: 0, promotionId: null, giftReasonId };
    }
    const price = resolvePrice(product, promotions);
    const gross = price.unit * qty;
    const bogo = resolveBogo(product, qty, price.unit, promotions);
    const own = Math.min(gross, discountAmount(gross, lineDiscounts[product.id]) + bogo.discount);
    const promotionId = price.promotionId ?? bogo.promotionId;
    return {
      product,
      qty,
      unitPrice: price.unit,
      gross,
      own,
      net: Math.max(0, gross - own),
      promotionId,
      giftReasonId,
    };
  });
  const subtotal = total(priced, (line) => line.gross);
  const own = total(priced, (line) => line.own);
  const net = Math.max(0, subtotal - own);

  const basket = discountAmount(net, basketDiscount);
  const birthdayDiscount = birthdayPct > 0 ? round2((Math.max(0, net - basket) * birthdayPct) / 100) : 0;
  const usablePoints =
    redeemRate > 0 ? Math.min(Math.max(0, Math.floor(pointsToRedeem)), Math.max(0, pointsBalance)) : 0;
  const pointsDiscount = round2(usablePoints * redeemRate);
  const ofSale = Math.min(net, basket + birthdayDiscount + pointsDiscount);
  const shares = spread(
    ofSale,
    priced.map((line) => line.net),
  );

  const lines = priced.map(({ own, net: _, ...line }, i): TotalsLine => {
    const lineDiscount = round2(own + shares[i]);
    const lineTotal = round2(Math.max(0, line.gross - lineDiscount));
    const { vat_rate } = line.product;
    const lineVat = vat_rate > 0 ? lineTotal - lineTotal / (1 + vat_rate / 100) : 0;
    return { ...line, ownDiscount: round2(own), lineDiscount, lineTotal, lineVat };
  });
  const grandTotal = round2(total(lines, (line) => line.lineTotal));
  return {
    subtotal: round2(subtotal),
    lineDiscountTotal: round2(own),
    basketDiscountAmt: round2(basket),
    birthdayDiscount,
    pointsDiscount,
    usablePoints,
    discountTotal: round2(Math.min(subtotal, own + ofSale)),
    vatTotal: round2(total(lines, (line) => line.lineVat)),
    grandTotal,
    itemCount: total(lines, (line) => line.qty),
    lines,
    spendFree: triggeredSpendFree(grandTotal, promotions),
  };
}

// ---------------------------------------------------------------- what else a sale brings

/** The promotions that promise something from this amount on. */
export const triggeredSpendFree = (amount: number, promotions: readonly Promotion[]) =>
  promotions.filter(
    ({ promo_type, spend_threshold }) =>
      promo_type === 'spend_free' &&
      spend_threshold !== null &&
      spend_threshold !== undefined &&
      Number(spend_threshold) <= amount,
  );

const plain = (code?: string | null) => (code ?? '').trim().toLowerCase();

/** Also without its accents: an Azerbaijani keyboard writes "İ" in YENIL. */
export function findCoupon(typed: string, promotions: readonly Promotion[]): Promotion | null {
  const coupons = promotions.filter((one) => one.promo_type === 'coupon' && plain(one.code));
  const found = (like: typeof plain) => coupons.find((one) => like(one.code) === like(typed));
  return found(plain) ?? found(fold) ?? null;
}

/** The discount of the customer's birth month. */
export function birthdayPctFor(birthDate: string | null | undefined, settings: PosSettings | null): number {
  const pct = number(settings?.birthday_discount_pct);
  return birthDate && pct > 0 && Number(birthDate.slice(5, 7)) === new Date().getMonth() + 1 ? pct : 0;
}

export function pointsToEarn(amount: number, settings: PosSettings | null): number {
  const rate = number(settings?.loyalty_points_per_azn);
  return rate <= 0 || amount <= 0 ? 0 : Math.floor(amount * rate + 1e-9);
}
