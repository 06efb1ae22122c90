import type { LocalProduct } from '@/core/catalog';
import {
  birthdayPctFor,
  discountCapPct,
  findCoupon,
  isOverCap,
  pointsToEarn,
  promoActive,
  resolveBogo,
  resolvePrice,
  round2,
  saleOverCap,
  saleTotals,
} from './pricing';
import type { Promotion } from './till';

const product = (id: string, sale_price: number, more: Partial<LocalProduct> = {}): LocalProduct => ({
  id,
  barcode: null,
  name_az: id,
  name_ru: null,
  category_id: null,
  cost_price: 0,
  sale_price,
  vat_rate: 0,
  unit: 'pcs',
  promo_price: null,
  promo_from: null,
  promo_until: null,
  is_favorite: false,
  active: true,
  ...more,
});
const promotion = (promo_type: Promotion['promo_type'], more: Partial<Promotion>): Promotion => ({
  id: promo_type,
  name: promo_type,
  promo_type,
  active: true,
  ...more,
});
const day = 86_400_000;
const at = (days: number) => new Date(Date.now() + days * day).toISOString();

test.each([
  [{ promo_price: 9 }, true],
  [{ promo_price: 9, promo_from: at(-1), promo_until: at(1) }, true],
  [{ promo_price: 9, promo_from: at(1) }, false],
  [{ promo_price: 9, promo_until: at(-1) }, false],
  [{ promo_price: 9, promo_until: 'soon' }, true],
  [{}, false],
])('a special price %j holds now: %s', (more, holds) => expect(promoActive(product('a', 10, more))).toBe(holds));

test('the lowest price counts, of equal ones the own special price', () => {
  const milk = product('milk', 10, { promo_price: 9, category_id: 'dairy' });
  const of = (discount_pct: number | string) => [promotion('category', { category_id: 'dairy', discount_pct })];
  expect(resolvePrice(milk, of('15'))).toEqual({ unit: 8.5, promotionId: 'category' });
  expect(resolvePrice(milk, of(10))).toEqual({ unit: 9, promotionId: null });
  expect(resolvePrice(milk, of(5))).toEqual({ unit: 9, promotionId: null });
  expect(resolvePrice(product('bread', 10), of(50)).unit).toBe(10);
});

const twoPlusOne = promotion('bogo', { product_ids: ['b'], bogo_buy_qty: 2, bogo_get_qty: 1 });

test('of seven pieces at two plus one, two are free', () => {
  expect(resolveBogo(product('b', 3), 7, 3, [twoPlusOne])).toEqual({ discount: 6, promotionId: 'bogo' });
});

test('a whole sale with every kind of discount', () => {
  const cart = [
    { product: product('a', 12, { vat_rate: 18 }), qty: 2 },
    { product: product('b', 5), qty: 3 },
  ];
  const totals = saleTotals(
    cart,
    { a: { type: 'pct', value: 10 } },
    { type: 'amt', value: 3 },
    { promotions: [twoPlusOne], birthdayPct: 5, redeemRate: 0.01, pointsToRedeem: 150, pointsBalance: 200 },
  );
  expect(totals).toMatchObject({
    subtotal: 39,
    lineDiscountTotal: 7.4,
    birthdayDiscount: 1.43,
    pointsDiscount: 1.5,
    usablePoints: 150,
    discountTotal: 13.33,
    vatTotal: 2.68,
    grandTotal: 25.67,
    itemCount: 5,
  });
  expect(totals.lines).toMatchObject([
    { lineDiscount: 6.45, lineTotal: 17.55, promotionId: null },
    { lineDiscount: 6.88, lineTotal: 8.12, promotionId: 'bogo' },
  ]);
});

describe('a discount of the whole sale', () => {
  const cart = (...prices: number[]) => prices.map((price, i) => ({ product: product(`p${i}`, price), qty: 1 }));
  const totalsOf = (prices: number[], amount: number, gifts: Record<string, string> = {}) => {
    const { lines, grandTotal, discountTotal } = saleTotals(
      cart(...prices),
      {},
      { type: 'amt', value: amount },
      { gifts },
    );
    return { lines: lines.map((line) => line.lineTotal), grandTotal, discountTotal };
  };

  test('leaves the remainder to the last line, a gift too', () => {
    expect(totalsOf([1, 1, 5], 0.01, { p2: 'why' })).toEqual({
      lines: [0.99, 0.99, 0.01],
      grandTotal: 1.99,
      discountTotal: 0.01,
    });
  });
  test('is taken off in full when the last line is too small for its remainder', () => {
    expect(totalsOf([10, 10, 10, 5], 1, { p3: 'why' })).toEqual({
      lines: [9.67, 9.67, 9.66, 0],
      grandTotal: 29,
      discountTotal: 1,
    });
  });
  test('makes the sale free at most', () => {
    expect(totalsOf([2, 3], 50)).toEqual({ lines: [0, 0], grandTotal: 0, discountTotal: 5 });
  });
});

test('a line marked as a gift takes no part in promotions and discounts', () => {
  const totals = saleTotals([{ product: product('b', 5), qty: 3 }], { b: { type: 'pct', value: 50 } }, null, {
    promotions: [twoPlusOne],
    gifts: { b: 'why' },
  });
  expect(totals.lines[0]).toMatchObject({ unitPrice: 0, lineTotal: 0, lineDiscount: 0, promotionId: null });
  expect(totals.itemCount).toBe(3);
});

test.each([
  ['owner', { pos_discount_max_pct_cashier: '10' }, null],
  ['manager', { pos_discount_max_pct_manager: '30' }, 30],
  ['cashier', { pos_discount_max_pct_cashier: null }, 0],
  ['cashier', null, null],
])('a %s with the settings %j may give up to %s', (role, settings, cap) =>
  expect(discountCapPct(role, settings)).toBe(cap),
);

test('a discount of exactly the limit passes, also once it is rounded to cents', () => {
  expect([10, 10.01, 10.02].map((value) => isOverCap({ type: 'pct', value }, 40, 10))).toEqual([false, false, true]);
  for (const prices of [[4.99], [0.35, 0.45], [1.05, 2.15, 0.95]]) {
    const cart = prices.map((price, i) => ({ product: product(`p${i}`, price), qty: 1 }));
    const with10 = saleTotals(cart, {}, { type: 'pct', value: 10 });
    expect([saleOverCap(with10, 10), saleOverCap(with10, 5)]).toEqual([false, true]);
  }
});

test('coupons, birthdays and points', () => {
  const coupon = promotion('coupon', { code: ' Yay20 ' });
  expect(findCoupon('yAY20', [coupon])).toBe(coupon);
  const [first, second] = ['YENİL', 'YENIL'].map((code) => promotion('coupon', { code }));
  expect(['YENİL', 'yenıl'].map((typed) => findCoupon(typed, [second]))).toEqual([second, second]);
  expect(findCoupon('yenil', [first, second])).toBe(second);
  expect(findCoupon(' ', [promotion('coupon', { code: null })])).toBeNull();
  const month = String(new Date().getMonth() + 1).padStart(2, '0');
  const settings = { birthday_discount_pct: '5', loyalty_points_per_azn: '100' };
  expect([birthdayPctFor(`1990-${month}-31`, settings), birthdayPctFor(null, settings)]).toEqual([5, 0]);
  expect([pointsToEarn(4.35, settings), pointsToEarn(-1, settings), pointsToEarn(5, null)]).toEqual([435, 0, 0]);
  expect([round2(1.005), round2(0.125)]).toEqual([1, 0.13]);
});
