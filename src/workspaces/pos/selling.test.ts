import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { upsertProducts } from '@/core/catalog';
import { getDb } from '@/core/db';
import { countUnsynced, isPending, pendingJobs, unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { UnsureError } from '@/core/sendOnce';
import { drainAll, drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { renewPrices, takeSold, useCartStore, useSaleExtras } from './cart';
import { sellOnce } from './checkout/attempt';
import { findSold } from './checkout/sold';
import { earlierText } from './checkout/texts';
import { holdCurrentSale, RecallBlockedError, recallHeldSale, useHeldSales } from './heldSales';
import { saleTotals } from './pricing';
import { loadPosSettings } from './settings';
import { doCloseShift, doOpenShift, loadCurrentShift, queueCashAdjustment, useShiftStore } from './shiftStore';
import { closeShift, getCurrentShift } from './shifts';
import { NeedsConnectionError, submitSale, type Tender } from './submitSale';
import { lookForSales, useUnsureSales } from './unsureSales';

let company: Company;
beforeAll(() => initI18n());
beforeEach(async () => {
  network(true);
  company = startCompany();
  await signInAs(company, 'cashier');
  await settleScope();
  await (await getDb()).exec("DELETE FROM outbox; DELETE FROM meta WHERE key <> 'scope'");
  useUnsureSales.setState({ user: null, sales: [] });
  useCartStore.getState().clear();
  useShiftStore.getState().setShift(null);
});

const network = (online: boolean) => {
  setOnline(online);
  useSyncStore.getState().patch({ online });
};
const goods = (n = 0) => {
  const { id, name_az, sale_price } = company.tables.products.filter((p) => p.unit === 'pcs' && !p.promo_price)[n + 20];
  const rest = { barcode: null, name_ru: null, category_id: null, cost_price: 0, vat_rate: 18, unit: 'pcs' };
  const promo = { promo_price: null, promo_from: null, promo_until: null, is_favorite: false, active: true };
  return { id, name_az, sale_price: Number(sale_price), ...rest, ...promo };
};
const answerOnce = (answer: Response) => jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(answer);
const opening = () =>
  ({ location_id: company.tables.locations[1].id, opening_float: 100, opening_source: 'safe' }) as const;
const closing = (closing_counted: number) => ({
  closing_counted,
  closing_keep: closing_counted,
  closing_to_safe: 0,
  closing_to_bank: 0,
  closing_owner_withdrawal: 0,
  closing_other_out: 0,
});
const sale = (type: 'cash' | 'credit' = 'cash', more: object = {}) => {
  const totals = saleTotals([{ product: goods(), qty: 2 }]);
  return {
    totals,
    locationId: company.tables.locations[1].id,
    customerId: type === 'credit' ? (solvent()?.id ?? null) : null,
    couponId: null,
    tenders: [{ type, amount: totals.grandTotal } as Tender],
    changeGiven: 0,
    requireOnline: type === 'credit',
    waitForServer: true,
    ...more,
  };
};
const solvent = () =>
  company.tables.customers.find(
    (row) => row.status === 'active' && row.overdue_days === 0 && row.available_credit > 99,
  );
/** The phone has sent all that it had queued. */
const allSent = () => waitFor(async () => expect(await countUnsynced()).toBe(0));
const newSales = () => company.tables.sales.filter((row) => row.shift_id !== null);

test('a day without a network reaches the server in its order, with the same figures', async () => {
  await signInAs(company, 'manager'); // who may move cash without asking anybody
  network(false);
  expect(await doOpenShift(opening())).toBe(true);
  const first = await submitSale(sale());
  expect(first).toMatchObject({ docNo: null, sent: false });
  await queueCashAdjustment({
    direction: 'in',
    amount: 20,
    reason: 'change_fund',
    reason_note: null,
    location_id: opening().location_id,
    account: 'cash',
    expense_category_id: null,
  });
  await submitSale(sale());
  const total = sale().totals.grandTotal;
  const closed = await doCloseShift(closing(120 + 2 * total));
  expect(closed).toMatchObject({ status: 'closed', offline: true });
  await expect(submitSale(sale('credit'))).rejects.toBeInstanceOf(NeedsConnectionError);

  network(true);
  await drainOutbox();
  await allSent();
  const [shift] = company.tables.shifts;
  expect(shift).toMatchObject({ id: closed.id, status: 'closed', sales_count: 2, variance: '0.00' });
  expect(Number(shift.cash_tenders_total)).toBeCloseTo(2 * total);
});

test('a closing waits for the cash sales that are still on the phone', async () => {
  await doOpenShift(opening());
  await submitSale(sale('cash', { waitForServer: false }));
  const total = sale().totals.grandTotal;
  expect(await doCloseShift(closing(100 + total))).toMatchObject({ sales_count: 1, variance: '0.00' });
  expect(await isPending('create_sale', 'shift_close')).toBe(false);
  expect(useShiftStore.getState().shift).toBeNull();
});

test('a sale is made once although its answer was lost', async () => {
  await doOpenShift(opening());
  const cash = sale();
  company.faults.next({ kind: 'drop', match: '/sales' });
  expect(await submitSale(cash)).toMatchObject({ sent: false });
  await allSent();
  expect(newSales()).toHaveLength(1);

  useCartStore.getState().addProduct(goods());
  const credit = sale('credit');
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(credit)).rejects.toBeInstanceOf(UnsureError);
  expect(await sellOnce(credit)).toMatchObject({ sent: true });
  expect(newSales()).toHaveLength(2);

  useCartStore.getState().addProduct(goods(1));
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(credit)).rejects.toBeInstanceOf(UnsureError);
});

test('a link to the page after a sale finds one that waits and one that was sent, and makes up none', async () => {
  await doOpenShift(opening());
  network(false);
  const { saleId: id } = await submitSale(sale());
  const total = sale().totals.grandTotal;
  expect(await findSold(id)).toMatchObject({ sale: { doc: '', change: '0', sent: '0' } });
  network(true);
  await drainAll();
  const { sale: sold } = await findSold(id);
  expect(sold).toMatchObject({ doc: newSales()[0].doc_no, sent: '1' });
  expect(Number(sold?.total)).toBe(total);
  expect(await findSold('none')).toEqual({ sale: null });
});

test('another way to pay after a lost answer finds the sale that went through', async () => {
  await doOpenShift(opening());
  useCartStore.getState().addProduct(goods());
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(sale('credit'))).rejects.toBeInstanceOf(UnsureError);
  const done = await sellOnce(sale('cash'));
  expect(done.earlier?.tenders).toMatchObject([{ type: 'credit' }]);
  expect(newSales()).toHaveLength(1);
});

test('another bank chosen after a lost answer does not hide which one finances the sale', async () => {
  await doOpenShift(opening());
  useCartStore.getState().addProduct(goods());
  const [first, second] = company.tables.creditPartners;
  const amount = sale().totals.grandTotal;
  const by = (bank: Row) => sale('credit', { tenders: [{ type: 'partner_credit', amount, partner_id: bank.id }] });
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(by(first))).rejects.toBeInstanceOf(UnsureError);
  const { earlier, bank } = await sellOnce(by(second));
  expect(earlierText(earlier?.tenders ?? [], false, bank)).toContain(`₼ (${first.name})`);
});

test('what was added after a lost answer stays in the basket when the earlier sale is found, and is sold then', async () => {
  await doOpenShift(opening());
  const { addProduct } = useCartStore.getState();
  for (const _ of [1, 2]) addProduct(goods());
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(sale('credit'))).rejects.toBeInstanceOf(UnsureError);
  for (const product of [goods(), goods(1), goods(1)]) addProduct(product);
  useSaleExtras.getState().setLineDiscount(goods().id, { type: 'amt', value: 1 });
  expect(takeSold((await sellOnce(sale('cash'))).earlier?.lines)).toBe(true);
  const left = useCartStore.getState().lines.map(({ product, qty }) => [product.id, qty]);
  expect(left).toEqual([
    [goods().id, 1],
    [goods(1).id, 2],
  ]);
  expect(useSaleExtras.getState().lineDiscounts).toEqual({});
  expect((await sellOnce(sale('cash'))).earlier).toBeUndefined();
  expect(newSales()).toHaveLength(2);
});

test.each([
  ['dead', []],
  ['drop', [{ status: 'failed', last_error: expect.stringMatching(/"sold_on_account","doc_no":"ST-/) }]],
] as const)(
  'cash is taken at once after a sale on credit met a "%s", and nobody owes it unseen',
  async (kind, left) => {
    await doOpenShift(opening());
    useCartStore.getState().addProduct(goods());
    company.faults.next({ kind, match: 'POST /sales' });
    await expect(sellOnce(sale('credit'))).rejects.toBeInstanceOf(UnsureError);
    company.faults.next({ kind: 'dead', match: '/sales', times: 2 });
    expect(await sellOnce(sale('cash'))).toMatchObject({ sent: false });
    await waitFor(async () => expect(await pendingJobs()).toEqual([]));
    expect(await unsyncedJobs('create_sale')).toMatchObject(left);
    expect(newSales()).toHaveLength(1);
  },
);

test('a sale without an answer can be held and is still made once', async () => {
  await doOpenShift(opening());
  const product = goods();
  await upsertProducts([product]);
  useCartStore.getState().addProduct(product);
  company.faults.next({ kind: 'drop', match: '/sales' });
  await expect(sellOnce(sale('credit'))).rejects.toBeInstanceOf(UnsureError);
  await holdCurrentSale(1);
  await recallHeldSale(useHeldSales.getState().list[0].id);
  expect(await sellOnce(sale('credit'))).toMatchObject({ sent: true });
  expect(newSales()).toHaveLength(1);
});

test('a sale on credit whose answer is lost is found again without its basket; one that never arrived is forgotten', async () => {
  await doOpenShift(opening());
  for (const kind of ['drop', 'dead'] as const) {
    useCartStore.getState().addProduct(goods());
    company.faults.next({ kind, match: 'POST /sales' });
    await expect(sellOnce(sale('credit'))).rejects.toBeInstanceOf(UnsureError);
    useCartStore.getState().clear();
  }
  const noted = () => useUnsureSales.getState().sales.map(({ found }) => found);
  useUnsureSales.setState({ user: null, sales: [] }); // the app was started anew
  await lookForSales();
  expect(noted()).toEqual([{ doc_no: newSales()[0].doc_no }, undefined]);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 3 * 60_000);
  await lookForSales();
  clock.mockRestore();
  expect(noted()).toHaveLength(1);
});

test('a phone that is full sells as long as the server answers', async () => {
  await doOpenShift(opening());
  const db = await getDb();
  await db.exec("CREATE TRIGGER full BEFORE INSERT ON outbox BEGIN SELECT RAISE(FAIL, 'disk is full'); END");
  expect(await submitSale(sale())).toMatchObject({ sent: true });
  company.faults.next({ kind: 'dead', match: 'POST /sales' });
  await expect(submitSale(sale())).rejects.toThrow('Telefonda yer yoxdur');
  await db.exec('DROP TRIGGER full');
});

test('who may not sell keeps neither a shift nor a sale on the phone', async () => {
  await signInAs(company, 'clerk');
  network(false);
  await expect(doOpenShift(opening())).rejects.toThrow('icazəniz yoxdur');
  await expect(submitSale(sale())).rejects.toThrow('icazəniz yoxdur');
  expect(await countUnsynced()).toBe(0);
});

test('what the server refuses is neither sold nor kept', async () => {
  await doOpenShift(opening());
  const wrong = sale('cash', { tenders: [{ type: 'cash', amount: 1 }] });
  await expect(submitSale(wrong)).rejects.toMatchObject({ code: 'tender_mismatch' });
  expect(await unsyncedJobs('create_sale')).toEqual([]);
});

test.each([
  ['nobody answers', () => company.faults.next({ kind: 'dead', match: '/shifts/open' })],
  ['a gateway has lost the server', () => answerOnce(new Response('<html>', { status: 502 }))],
])('a shift opened on the phone, as %s, becomes the one of the server once it has been sent', async (_, fail) => {
  fail();
  expect(await doOpenShift(opening())).toBe(true);
  const made = useShiftStore.getState().shift;
  await allSent();
  await loadCurrentShift();
  expect(useShiftStore.getState().shift).toMatchObject({ id: made?.id, cashier_name: 'Nigar İsmayılova' });
  expect(useShiftStore.getState().shift?.offline).toBeUndefined();
});

test('an opening and a closing whose answers are lost are not sent again', async () => {
  company.faults.next({ kind: 'drop', match: '/shifts/open' });
  expect(await doOpenShift(opening())).toBe(false);
  company.faults.next({ kind: 'drop', match: '/shifts/close' });
  const closed = await doCloseShift(closing(100));
  expect(closed).toMatchObject({ status: 'closed', id: company.tables.shifts[0].id });
  expect([closed.offline, await countUnsynced()]).toEqual([undefined, 0]);
});

test('a shift that was closed while the server answered with an error counts as closed at the second press', async () => {
  await doOpenShift(opening());
  const send = globalThis.fetch;
  globalThis.fetch = async (url, init) => {
    const answer = await send(url, init);
    return String(url).includes('/shifts/') ? new Response('<html>', { status: 500 }) : answer;
  };
  await expect(doCloseShift(closing(100))).rejects.toMatchObject({ status: 500 });
  globalThis.fetch = send;
  const { id } = company.tables.shifts[0];
  expect(await doCloseShift(closing(100))).toMatchObject({ status: 'closed', id });
  expect(useShiftStore.getState().shift).toBeNull();
});

test('a shift closes on the phone while a gateway answers for the server', async () => {
  await doOpenShift(opening());
  answerOnce(new Response('<html>', { status: 502 }));
  expect(await doCloseShift(closing(100))).toMatchObject({ status: 'closed', offline: true });
  await allSent();
  expect(company.tables.shifts[0]).toMatchObject({ status: 'closed', closing_counted: '100.00' });
});

test('a shift that was opened or closed on another phone is taken as it is', async () => {
  await doOpenShift(opening());
  useShiftStore.getState().setShift(null); // this phone has not heard of it
  expect(await doOpenShift({ ...opening(), opening_float: 5 })).toBe(false);
  expect(useShiftStore.getState().shift).toMatchObject({ opening_float: '100.00' });
  await closeShift(closing(100));
  await expect(doCloseShift(closing(90))).rejects.toMatchObject({ code: 'no_open_shift' });
  expect(useShiftStore.getState().shift).toBeNull();
});

test('a load that began before the closing does not bring the shift back', async () => {
  await doOpenShift(opening());
  const load = loadCurrentShift();
  await doCloseShift(closing(100));
  await load;
  expect(useShiftStore.getState().shift).toBeNull();
  expect(await getCurrentShift()).toBeNull();
});

describe('the cart', () => {
  const { addProduct, addQty, clear } = useCartStore.getState();
  const extras = useSaleExtras.getState();

  test('leads what belongs to it', () => {
    const [a, b] = [goods(0), goods(1)];
    for (const product of [a, a, b]) addProduct(product);
    expect(useCartStore.getState().lines.map(({ qty }) => qty)).toEqual([2, 1]);
    extras.setLineDiscount(a.id, { type: 'pct', value: 5 });
    extras.setGift(a.id, 'why');
    extras.setLineDiscount(b.id, { type: 'amt', value: 1 });
    extras.applyCoupon('coupon', 20);
    expect(useSaleExtras.getState().lineDiscounts).toEqual({ [b.id]: { type: 'amt', value: 1 } });
    addQty(a.id, -2);
    expect(useSaleExtras.getState()).toMatchObject({ gifts: {}, couponId: 'coupon' });
    extras.setBasketDiscount({ type: 'amt', value: 2 });
    expect(useSaleExtras.getState().couponId).toBeNull();
    clear();
    expect(useSaleExtras.getState()).toMatchObject({ basketDiscount: null, lineDiscounts: {}, customer: null });
  });

  test('sells at the new prices once the catalogue has been read anew', async () => {
    const product = goods();
    addProduct(product);
    extras.setLineDiscount(product.id, { type: 'pct', value: 5 });
    await upsertProducts([{ ...product, sale_price: 9 }]);
    await renewPrices();
    expect(useCartStore.getState().lines).toMatchObject([{ product: { sale_price: 9 }, qty: 1 }]);
    expect(useSaleExtras.getState().lineDiscounts).toHaveProperty(product.id);
  });

  test('is held and comes back at the price of today, without what is no longer sold', async () => {
    const [a, b] = [goods(0), goods(1)];
    await upsertProducts([
      { ...a, sale_price: 9 },
      { ...b, active: false },
    ]);
    addProduct(a);
    addProduct(b);
    extras.setBasketDiscount({ type: 'pct', value: 10 });
    expect(await holdCurrentSale(12)).toMatch(/^H-\d{4}$/);
    useHeldSales.setState({ list: [], loaded: false }); // the app was started anew
    await useHeldSales.getState().load();
    const [held] = useHeldSales.getState().list;

    addProduct(b);
    await expect(recallHeldSale(held.id)).rejects.toBeInstanceOf(RecallBlockedError);
    clear();
    expect(await recallHeldSale(held.id)).toMatchObject({ dropped: 1 });
    expect(useCartStore.getState().lines).toMatchObject([{ product: { id: a.id, sale_price: 9 }, qty: 1 }]);
    expect(useSaleExtras.getState().basketDiscount).toEqual({ type: 'pct', value: 10 });
    expect(useHeldSales.getState().list).toEqual([]);
  });
});

test('another company on the phone starts with an empty till', async () => {
  useCartStore.getState().addProduct(goods());
  expect(await loadPosSettings()).toMatchObject({ birthday_discount_pct: '5' });
  await doOpenShift(opening());
  await signInAs(company, 'agent'); // a colleague
  expect(useCartStore.getState().lines).toHaveLength(1);
  await signInAs(company, 'neighbour');
  expect([useCartStore.getState().lines, useShiftStore.getState().shift]).toEqual([[], null]);
});
