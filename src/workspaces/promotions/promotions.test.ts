import { day } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { pressedIn } from '@/core/sendOnce';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import type { Promotion } from '@/workspaces/pos/till';
import { BLANK, canSave, fromExisting, type PromotionFormValues, toPayload } from './formRules';
import { listPromotions, promoStatus, savePromotion, toInput } from './promotions';

beforeAll(() => initI18n());

const stored = (more: Partial<Promotion>): Promotion => ({
  id: 'p',
  name: 'Endirim',
  promo_type: 'product',
  active: true,
  ...more,
});
const TODAY = '2026-12-24';

test.each([
  [{ active: false, starts_at: '2026-12-25' }, 'inactive'],
  [{ starts_at: '2026-12-25' }, 'scheduled'],
  [{ starts_at: TODAY, ends_at: TODAY }, 'active'],
  [{ ends_at: '2026-12-23' }, 'expired'],
  [{}, 'active'],
])('a promotion with %j is %s', (more, status) => expect(promoStatus(stored(more), TODAY)).toBe(status));

test('a promotion is sent back with its product both ways, its figures as numbers and one gift at least', () => {
  expect(toInput(stored({ product_id: 'a', product_ids: [], discount_pct: '10.00' }))).toMatchObject({
    product_id: 'a',
    product_ids: ['a'],
    discount_pct: 10,
    free_product_qty: 1,
  });
  expect(toInput(stored({ product_id: 'a', product_ids: ['a', 'b'] }))).toMatchObject({ product_id: null });
});

const form = (more: Partial<PromotionFormValues>): PromotionFormValues => ({ ...BLANK, name: 'Endirim', ...more });
const gift = { promo_type: 'spend_free', free_product_id: 'a' } as const;

test.each<[boolean, Partial<PromotionFormValues>]>([
  [false, {}],
  [true, { product_ids: ['a'] }],
  [false, { product_ids: ['a'], name: ' ' }],
  [true, { product_ids: ['a'], discount_pct: '100' }],
  [false, { product_ids: ['a'], discount_pct: '100,5' }],
  [false, { product_ids: ['a'], discount_pct: '' }],
  [false, { product_ids: ['a'], discount_pct: '1,2,3' }],
  [true, { product_ids: ['a'], starts_at: TODAY, ends_at: TODAY }],
  [false, { product_ids: ['a'], starts_at: TODAY, ends_at: '2026-12-23' }],
  [false, { promo_type: 'category', product_ids: ['a'] }],
  [true, { promo_type: 'bogo', category_id: 'c' }],
  [false, { promo_type: 'bogo', category_id: 'c', bogo_get_qty: '0,5' }],
  [false, { promo_type: 'coupon', code: ' ' }],
  [true, gift],
  [false, { ...gift, spend_threshold: '' }],
  [false, { ...gift, free_product_qty: '' }],
])('can be saved: %s, with %j', (can, more) => expect(canSave(form(more))).toBe(can));

test('only what the kind is about is sent', () => {
  const all = form({ product_ids: ['a', 'b'], category_id: 'c', code: ' YAY ', discount_pct: '12,5' });
  expect(toPayload({ ...all, promo_type: 'category' })).toMatchObject({
    product_ids: [],
    category_id: 'c',
    code: null,
    discount_pct: 12.5,
  });
  expect(toPayload({ ...all, promo_type: 'coupon' })).toMatchObject({ code: 'YAY', category_id: null });
  expect(toPayload({ ...all, promo_type: 'bogo', bogo_buy_qty: '2,7' })).toMatchObject({
    product_id: null,
    product_ids: ['a', 'b'],
    bogo_buy_qty: 2,
    discount_pct: null,
  });
});

describe('with the server', () => {
  let company: ReturnType<typeof startCompany>;
  beforeEach(async () => {
    newPhone();
    company = startCompany();
    await signInAs(company, 'owner');
  });

  test('a promotion whose answer is lost is there once, and runs through the form unchanged', async () => {
    const input = toPayload(form({ promo_type: 'coupon', code: 'MART26', ends_at: day(3) }));
    company.faults.next({ kind: 'drop', match: 'POST /promotions' });
    const { id } = await savePromotion(undefined, input);
    const { items } = await listPromotions(' mart26 ');
    expect(items).toMatchObject([{ id, code: 'MART26' }]);
    expect(toPayload(fromExisting(items[0]))).toEqual(input);
  });

  test('one changed after an unsure answer and saved again is the same promotion, not a second one', async () => {
    const screen = {};
    const save = (name: string) => pressedIn(screen, () => savePromotion(undefined, toPayload(form({ name }))));
    const before = company.tables.promotions.length;
    company.faults.next({ kind: 'drop', match: 'POST /promotions' });
    company.faults.next({ kind: 'delay', match: 'GET /promotions', ms: 1 }); // what is there before is read
    company.faults.next({ kind: 'dead', match: 'GET /promotions' });
    await expect(save('Yay')).rejects.toThrow();
    company.faults.next({ kind: 'status', match: 'PUT /promotions' });
    await expect(save('Payız')).rejects.toThrow();
    await save('Qış');
    expect(company.tables.promotions).toHaveLength(before + 1);
    expect(company.tables.promotions[0]).toMatchObject({ name: 'Qış' });
  });
});
