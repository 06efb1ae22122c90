import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { startCompany } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, setOnline } from '@/platform/twins/phone';

let company: Company;
let id: string;

/** A start of the app with nothing in memory. */
async function startApp(key = 'storekeeper') {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  const testing = require('demo/testing') as typeof import('demo/testing');
  testing.routeTo(company);
  await testing.signInAs(company, key);
  const { countSession } = require('./session') as typeof import('./session');
  const { createCount } = require('../counts') as typeof import('../counts');
  return { countSession, createCount, kept: require('./kept') as typeof import('./kept') };
}
type App = Awaited<ReturnType<typeof startApp>>;

const itemOf = (product: Row) => ({
  product_id: product.id,
  name: product.name_az,
  unit: 'pcs',
  barcode: '',
});
const onServer = () => company.tables.stockCounts.find((count) => count.id === id)!;
const counted = () =>
  Object.fromEntries(onServer().lines.map((line: any) => [line.product_id, Number(line.counted_qty)]));
const settle = (ms = 700) => new Promise((resolve) => setTimeout(resolve, ms));

async function begin(app: App) {
  const place = company.tables.locations.find((one) => one.active && !one.is_damaged_bucket)!;
  ({ id } = await app.createCount(place.id, { counterName: 'Nicat' }));
  const session = app.countSession(id);
  await session.open();
  return session;
}

beforeAll(() => i18n.initI18n());
beforeEach(() => {
  newPhone();
  company = startCompany({ products: 300 });
});

test('300 products counted in a dead spot outlive the app, opened there again, and reach the server', async () => {
  let app = await startApp();
  let session = await begin(app);
  const products = company.tables.products.slice(0, 300);
  setOnline(false);
  for (const product of products) session.addToCount(itemOf(product), 2);
  expect(await session.saveNow()).toBe(false);
  session.flushPending();
  await settle();

  endApp();
  app = await startApp();
  session = app.countSession(id);
  await session.open();
  const { order, units, count } = session.store.getState();
  expect([order.length, units, count?.status]).toEqual([300, 600, 'draft']);
  expect(order[0]).toBe(products[299].id);
  session.addToCount(itemOf(products[0]), 1);
  await settle();

  setOnline(true);
  expect(await app.kept.countsWithUnsent()).toEqual(new Set([id]));
  expect(await session.saveNow()).toBe(true);
  expect(counted()).toEqual({ ...Object.fromEntries(products.map((one) => [one.id, 2])), [products[0].id]: 3 });
  await settle();
  expect(await app.kept.countsWithUnsent()).toEqual(new Set());
});

test('a burst is one save; what changes meanwhile goes with the next one', async () => {
  const session = await begin(await startApp());
  const puts = jest.spyOn(company, 'fetch');
  const saves = () => puts.mock.calls.filter(([{ method }]) => method === 'PUT').length;
  const [tea, sugar] = company.tables.products;
  for (let i = 0; i < 3; i++) session.addToCount(itemOf(tea), 1);
  await settle();
  expect([saves(), counted()]).toEqual([1, { [tea.id]: 3 }]);

  company.faults.next({ kind: 'delay', ms: 300, match: 'PUT' });
  session.addToCount(itemOf(sugar), 1);
  const first = session.saveNow();
  await settle(100);
  session.setQty(sugar.id, '2,5');
  session.saveNow();
  const last = session.saveNow(); // the one that waits takes both
  expect(await first).toBe(true);
  expect(session.rowOf(sugar.id)?.qty).toBe('2,5');
  expect(await last).toBe(true);
  expect([saves(), counted()]).toEqual([3, { [tea.id]: 3, [sugar.id]: 2.5 }]);
});

test('after a lost answer the phone knows its own count; what a colleague has counted stays', async () => {
  let app = await startApp();
  let session = await begin(app);
  const [tea, sugar] = company.tables.products;
  session.addToCount(itemOf(tea), 4);
  session.addToCount(itemOf(sugar), 4);
  company.faults.next({ kind: 'drop', match: 'PUT' });
  expect(await session.saveNow()).toBe(false);
  setOnline(false);
  session.addToCount(itemOf(tea), 1);
  session.addToCount(itemOf(sugar), 1);
  session.flushPending();
  await settle(100);
  onServer().lines.find((line: any) => line.product_id === sugar.id).counted_qty = 9;

  endApp();
  setOnline(true);
  app = await startApp();
  session = app.countSession(id);
  await session.open();
  await settle();
  expect(counted()).toEqual({ [tea.id]: 5, [sugar.id]: 9 });
  expect(session.store.getState().left).toMatchObject([{ product_id: sugar.id, qty: '5' }]);
});

test('two people fill one count, and neither loses what the other has counted', async () => {
  const session = await begin(await startApp());
  const [tea, sugar] = company.tables.products;
  session.addToCount(itemOf(tea), 1);
  await session.saveNow();
  const [line] = onServer().lines;
  onServer().lines = [{ ...line, product_id: sugar.id, counted_qty: 7 }, line];
  session.addToCount(itemOf(tea), 1);
  await session.saveNow();
  expect(counted()).toEqual({ [tea.id]: 2, [sugar.id]: 7 });

  const colleagueCounts = ({ id }: Row, counted_qty: number) => {
    onServer().lines = onServer().lines.map((one: Row) => (one.product_id === id ? { ...one, counted_qty } : one));
  };
  colleagueCounts(sugar, 8);
  await expect(session.post()).rejects.toThrow(); // he has agreed to 7
  const there = company.books.stock.qty(tea.id, onServer().location_id);
  session.addToCount(itemOf(tea), 1);
  colleagueCounts(tea, there);
  await expect(session.post()).rejects.toThrow(); // what he has counted gives way, and no difference shows that
  await session.post();
  expect(counted()).toEqual({ [tea.id]: there, [sugar.id]: 8 });
});

test('a post whose answer is lost has moved the stock once, with the common reason', async () => {
  const session = await begin(await startApp());
  const { books, tables } = company;
  const place = onServer().location_id;
  const [tea, sugar] = tables.products;
  const there = books.stock.qty(sugar.id, place);
  session.addToCount(itemOf(tea), books.stock.qty(tea.id, place) + 2);
  session.addToCount(itemOf(sugar), there + 1);
  session.setRowReason(tea.id, 'tapılıb');
  session.setReason('sayım');
  company.faults.next({ kind: 'drop', match: `POST /stock-counts/${id}/post` });
  expect(await session.post()).toMatchObject({ status: 'posted' });
  expect(books.stock.qty(sugar.id, place)).toBe(there + 1);
  expect(onServer().lines.map((line: any) => line.reason)).toEqual(['sayım', 'tapılıb']);
});

test.each([false, true])(
  'goods that left the shelf once counted don’t come back; in a dead spot: %s',
  async (isDead) => {
    const session = await begin(await startApp());
    const { books, tables } = company;
    const [tea, sugar] = tables.products;
    const one = { product_id: tea.id, location_id: onServer().location_id };
    const there = books.stock.qty(tea.id, one.location_id);
    session.addToCount(itemOf(tea), there);
    session.addToCount(itemOf(sugar), books.stock.qty(sugar.id, one.location_id));
    setOnline(!isDead);
    expect(await session.saveNow()).toBe(!isDead);
    books.stock.move({ ...one, delta: -1, reason: 'sale' });
    const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
    setOnline(true);
    await expect(session.post()).rejects.toThrow();
    clock.mockRestore();
    expect(onServer().status).toBe('draft');
    expect(session.store.getState()).toMatchObject({ marked: [tea.id], order: [tea.id, sugar.id] });
    expect(await session.post()).toMatchObject({ status: 'posted' }); // he has seen it by now
  },
);

test('a count that somebody has closed meanwhile tells what did not get into it', async () => {
  const session = await begin(await startApp());
  const [tea, sugar] = company.tables.products;
  session.addToCount(itemOf(tea), 4);
  expect(await session.saveNow()).toBe(true);
  onServer().status = 'posted';
  session.addToCount(itemOf(sugar), 7);
  await expect(session.post()).rejects.toThrow();
  const { count, left, order } = session.store.getState();
  expect([count?.status, order]).toEqual(['posted', [tea.id]]);
  expect(left).toMatchObject([{ product_id: sugar.id, qty: '7' }]);
});
