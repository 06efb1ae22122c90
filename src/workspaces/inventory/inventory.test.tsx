import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { type } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ComponentType } from 'react';
import { Text } from 'react-native';
import AdjustStockScreen from '@/app/(app)/manage/inventory/adjust';
import ReorderScreen from '@/app/(app)/manage/inventory/reorder';
import StockScreen from '@/app/(app)/manage/inventory/stock';
import { ApiError } from '@/core/api';
import { fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { fetchActivePlaces } from '@/core/company/places';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { errText } from '@/workspaces/catalog/errors';
import { fetchStockStatus } from '@/workspaces/catalog/stock';
import { createReorderPOs, fetchReorderRows } from '@/workspaces/purchasing/reorder';
import { groupsOf, ordersOf } from '@/workspaces/purchasing/reorderGroups';
import { differenceOf } from './adjustment';
import { createCount, postCount, saveCountLines } from './counts';
import { lotPlaces, shownLots } from './expiry';
import { kindText, movementSub } from './ledger';
import { placeCode } from './locationForm';
import * as stock from './stock';
import { confirmStockTransfer, createStockTransfer } from './transfers';
import { cancelWriteoff, createWriteoff, postWriteoff } from './writeoffs';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
let asked: string[];
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
  const { fetch } = globalThis;
  asked = [];
  globalThis.fetch = (url, init) => {
    asked.push(`${init?.method ?? 'GET'} ${String(url).replace('http://company.test/api', '')}`);
    return fetch(url, init);
  };
});

const show = (Screen: ComponentType, params = '') => {
  const routes = { screen: () => <Screen />, 'manage/inventory/product/[id]': () => <Text>Məhsul</Text> };
  renderRouter({ _layout: () => <Stack />, ...routes }, { initialUrl: `/screen${params}` });
};
const plenty = () => {
  const { products, locations } = company.tables;
  const [main, shop] = locations;
  const goods = products.filter(({ id, cost_price }) => cost_price && company.books.stock.qty(id, main.id) > 20);
  return { main, shop, goods };
};
const day = new Date().toISOString().slice(0, 10);

describe('rules', () => {
  test.each([
    ['main-1 ə', 'MAIN1'],
    ['ANBARBAKIDA', 'ANBARBAK'],
    ['', ''],
  ])('the code "%s" is kept as "%s"', (typed, kept) => expect(placeCode(typed)).toBe(kept));

  test.each([
    ['7.5', 10, -2.5],
    ['1,2346', 1, 0.235],
    ['4', 0, 4],
    ['0.3', 0.30000000000000004, 0],
    [' ', 10, 0],
    [null, 10, 0],
    ['12,,5', 10, Number.NaN],
    ['4761000000006', 10, Number.NaN],
  ])('"%s" counted against %d on record makes a difference of %d', (typed, current, difference) => {
    expect(differenceOf(typed, current)).toBe(difference);
  });

  const order = (name: string, supplier: string | null, more: object = {}) =>
    ({
      product_id: name,
      product_name: name,
      product_code: null,
      preferred_supplier_id: supplier,
      preferred_supplier_name: supplier,
      suggested_qty: '40.000',
      cost_price: '1.5',
      ...more,
    }) as never;
  const rows = [order('Çay', 'A'), order('Su', 'B'), order('Duz', null), order('Çörək', 'A', { cost_price: 0 })];
  const as = (typed: Record<string, string>, out: string[] = [], query = '') =>
    ordersOf(groupsOf(rows, query), { typed, out: new Set(out) }, 'place', 'note').map(({ supplier_id, lines }) =>
      [supplier_id, ...lines.map((line) => `${line.product_id} ${line.qty} ${line.unit_cost}`)].join('; '),
    );
  test.each([
    ['as proposed', as({}), ['A; Çay 40 1.5; Çörək 40 null', 'B; Su 40 1.5']],
    ['changed and emptied', as({ Çay: '2,5', Su: ' ' }), ['A; Çay 2.5 1.5; Çörək 40 null', 'B; Su 40 1.5']],
    ['no number, zero and taken out', as({ Çay: '1.2.3', Su: '0' }, ['Çörək']), []],
    ['a barcode', as({ Çay: '54761000000006', Su: '0' }, ['Çörək']), []],
    ['what the search hides', as({}, [], 'çö'), ['A; Çörək 40 null']],
  ])('orders: %s', (_, orders, expected) => expect(orders).toEqual(expected));

  test('a lot is found by its number in small letters, and a place can always be given up', () => {
    const lot = (lot_no: string | null, at: string) =>
      ({ product_name: 'İri noxud', barcode: null, lot_no, location_id: at, location_name: at }) as stock.ExpiryRow;
    const lots = [lot('LI-7', 'Şəki'), lot(null, 'Ağdam')];
    const found = (place: string | undefined, query: string) => shownLots(lots, place, query).length;
    expect([found(undefined, ' li-7'), found(undefined, 'iri'), found(undefined, 'nöxud'), found('Şəki', '')]).toEqual([
      1, 2, 0, 1,
    ]);
    expect(lotPlaces(lots, { id: 'x', name: 'Bakı' }).map(({ name }) => name)).toEqual(['Ağdam', 'Bakı', 'Şəki']);
  });

  test('what a movement is called', () => {
    const row = { location_name: 'Anbar', ts: '2026-03-05T20:30:00Z', reason: 'opening', user_name: 'Leyla' } as never;
    expect(movementSub(row)).toBe('06.03.2026 · Anbar · İlkin yükləmə · Leyla');
    expect(['sale', 'transfer_in', 'brand_new'].map((reason) => kindText({ reason }))).toEqual([
      'Satış',
      'Köçürmə — giriş',
      'brand_new',
    ]);
    expect(kindText({ reason: 'opening', opening_fix: true })).toBe('Başlanğıc qalığın düzəlişi');
  });

  test('why a call was refused', () => {
    const lines = [{ name: 'Çay', have: '1.000', need: '2.500' }];
    const refusal = (detail: never) => errText('adjust')(new ApiError(409, 'Olmaz', '', detail));
    expect(errText('adjust')(new TypeError('offline'), 'save')).toBe('Yadda saxlanmadı');
    expect(refusal({ code: 'unheard', message: 'Bağlıdır', lines } as never)).toBe('Olmaz: Çay: 1 var, 2.5 lazımdır');
  });
});

test('questions leave out what is not wanted', async () => {
  await stock.fetchStockPage({ q: '  ', negative_only: false, low_stock_only: true, category_id: null });
  await stock.fetchStockPage({ q: ' süd', location_id: 'a b', negative_only: true }, 100);
  expect(asked).toEqual([
    'GET /inventory/stock?low_stock_only=true&limit=100&offset=0',
    'GET /inventory/stock?q=s%C3%BCd&location_id=a+b&negative_only=true&limit=100&offset=100',
  ]);
  expect(stock.STOCK_FILES.export('  ')).toBe('/inventory/stock/export.xlsx');
});

test('how a product stands is told over all its places', async () => {
  const { stock: rows, products } = company.tables;
  const [a, b, c] = products;
  rows.splice(0, rows.length);
  const put = ({ id }: Row, ...qtys: number[]) => {
    const { locations } = company.tables;
    rows.push(
      ...qtys.map((qty_on_hand, i) => ({ id: `${id}${i}`, product_id: id, location_id: locations[i].id, qty_on_hand })),
    );
  };
  c.reorder_threshold = null;
  put(a, 2, -2);
  put(b, 4, 6);
  put(c, 5);
  const status = await fetchStockStatus();
  expect([a, b, c, products[3]].map(({ id }) => status.get(id))).toEqual(['out', 'low', 'in', undefined]);
  expect((await fetchActivePlaces()).map(({ name }) => name)).not.toContain('Köhnə Bayıl anbarı');
});

test('whatever moves goods, the list, the card and the ledger agree', async () => {
  const { main, shop, goods } = plenty();
  const [{ id, name_az }] = goods;
  const look = async () => {
    const card = await stock.fetchStockCard(id);
    const ledger = await stock.fetchProductMovements(id, 0, 1);
    const list = await stock.fetchStockPage({ q: name_az, location_id: main.id });
    const here = card.stock.find((row) => row.location_id === main.id)?.qty_on_hand;
    expect(list.items.find((row) => row.product_id === id)?.qty_on_hand).toBe(here);
    return { here: Number(here), total: Number(card.total_qty), last: ledger.items[0].reason };
  };
  const start = await look();
  const since = async () => {
    const { here, total, last } = await look();
    return [here - start.here, total - start.total, last];
  };

  const from = { from_location_id: main.id, to_location_id: shop.id };
  const draft = await createStockTransfer({ transfer_date: day, ...from, product_id: id, qty: 3, note: null });
  expect((await confirmStockTransfer(draft.id)).levels.map((row) => Number(row.change))).toEqual([-3, 3]);
  expect((await since()).slice(0, 2)).toEqual([-3, 0]);

  const purpose = (await fetchAllExpenseCategories()).find((one) => one.active && one.account_id)!;
  const written = await createWriteoff({
    doc_date: day,
    location_id: main.id,
    category_id: purpose.id,
    person_type: null,
    person_id: null,
    note: null,
    lines: [{ product_id: id, qty: '2' }],
    post: false,
  });
  await postWriteoff(written.id);
  expect(await since()).toEqual([-5, -2, 'writeoff']);
  await cancelWriteoff(written.id, 'səhv');
  expect(await since()).toEqual([-3, 0, 'writeoff_cancel']);

  const count = await createCount(main.id, { counterName: 'Leyla' });
  await saveCountLines(count.id, [{ product_id: id, counted_qty: start.here, reason: null }]);
  await postCount(count.id);
  expect(await since()).toEqual([0, 3, 'stock_count']);
});

test('an order whose answer is lost is made once, and the other suppliers with it', async () => {
  const { products, purchaseOrders } = company.tables;
  for (const { id } of products.slice(0, 30)) {
    for (const row of company.tables.stock.filter((one) => one.product_id === id)) row.qty_on_hand = 0;
  }
  const choice = { typed: {}, out: new Set<string>() };
  const wanted = ordersOf(groupsOf(await fetchReorderRows(), ''), choice, plenty().main.id, 'təklif');
  expect(wanted.length).toBeGreaterThan(1);
  const before = purchaseOrders.length;
  company.faults.next({ kind: 'drop', match: '/reorder/create-pos' });
  const created = await createReorderPOs(wanted);
  expect(created.map(({ line_count }) => line_count)).toEqual(wanted.map(({ lines }) => lines.length));
  expect(purchaseOrders).toHaveLength(before + wanted.length);
  expect((await fetchReorderRows()).filter((row) => row.preferred_supplier_id)).toEqual([]);
});

describe('the adjustment', () => {
  const open = async () => {
    const { main, goods } = plenty();
    const [{ id }] = goods;
    const now = () => company.books.stock.qty(id, main.id);
    show(AdjustStockScreen, `?product_id=${id}&location_id=${main.id}`);
    await screen.findByLabelText('Əslində');
    const type = (text: string) => fireEvent.changeText(screen.getByLabelText('Əslində'), text);
    const save = () => screen.getByRole('button', { name: 'Yadda saxla' });
    const press = () => act(async () => fireEvent.press(save()));
    return { now, type, save, press, id, main };
  };

  test('is made once when its answer is lost', async () => {
    const { now, type, press, save } = await open();
    expect(save()).toBeDisabled();
    const found = now() - 2.5;
    type(String(found));
    company.faults.next({ kind: 'drop', match: '/inventory/adjustments' });
    await press();
    await waitFor(() => expect(screen.queryByLabelText('Əslində')).toBeNull());
    expect(now()).toBe(found);
  });

  test('counts from what is on record now, once that has been shown', async () => {
    const { now, type, press, id, main } = await open();
    const found = now() - 4;
    type(String(found));
    company.books.stock.move({ product_id: id, location_id: main.id, delta: -1, reason: 'sale' });
    await press();
    await screen.findByText(/^Fərq: -3 /);
    expect(now()).toBe(found + 3);
    await press();
    await waitFor(() => expect(screen.queryByLabelText('Əslində')).toBeNull());
    expect(now()).toBe(found);
  });

  test('of the same size as one with a lost answer is made, too, counted from what that has left', async () => {
    const { now, type, press, id } = await open();
    const start = now();
    type(String(start - 2));
    const { fetch } = globalThis;
    globalThis.fetch = (url, init) => {
      if (init?.method === 'POST')
        company.faults.next({ kind: 'dead', match: `GET /inventory/products/${id}/movements` });
      return fetch(url, init);
    };
    company.faults.next({ kind: 'drop', match: '/inventory/adjustments' });
    await press();
    await screen.findByText(/^Cavab gəlmədi/);
    globalThis.fetch = fetch;
    type(String(start - 4));
    await press();
    await screen.findByText(/^Fərq: -2 /);
    await press();
    await waitFor(() => expect(screen.queryByLabelText('Əslində')).toBeNull());
    expect(now()).toBe(start - 4);
  });
});

test('the stock list opens with the preset of its link, and a second tap on the figure shows all', async () => {
  show(StockScreen, '?status=out_of_stock');
  const figure = await screen.findByRole('button', { name: /^Bitib: / });
  await screen.findByText(/^\d+ qalıq$/);
  expect(asked.some((url) => url.includes('stock_status=out_of_stock'))).toBe(true);
  fireEvent.press(figure);
  await waitFor(() => expect(asked.at(-1)).toBe('GET /inventory/stock?limit=100&offset=0'));
});

test('proposals are ordered supplier by supplier, by who may order', async () => {
  show(ReorderScreen);
  const make = await screen.findByRole('button', { name: /sifariş yarat$/ });
  const before = company.tables.purchaseOrders.length;
  await act(async () => fireEvent.press(make));
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/sifariş yaradıldı$/));
  expect(company.tables.purchaseOrders.length).toBeGreaterThan(before);
  expect(company.tables.purchaseOrders[0]).toMatchObject({
    status: 'draft',
    notes: 'Sifariş təkliflərindən yaradılıb',
  });
});

test('what has been ordered is not ordered again from proposals that could not be renewed', async () => {
  show(ReorderScreen);
  const make = await screen.findByRole('button', { name: /sifariş yarat$/ });
  company.faults.next({ kind: 'delay', match: 'GET /reorder/suggestions', ms: 1 }); // asked once more before they are sent
  company.faults.next({ kind: 'status', match: 'GET /reorder/suggestions' });
  await act(async () => void fireEvent.press(make));
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/sifariş yaradıldı$/));
  await waitFor(() => expect(screen.getByRole('button', { name: /sifariş yarat$/ })).toBeDisabled());
  expect(screen.getAllByRole('checkbox', { checked: false }).length).toBeGreaterThan(0);
});

test('what a colleague has ordered meanwhile is not ordered again, and what was unticked stays so', async () => {
  show(ReorderScreen);
  const make = await screen.findByRole('button', { name: /sifariş yarat$/ });
  const rows = (await fetchReorderRows()).filter((row) => row.preferred_supplier_id);
  const last = rows.at(-1)!;
  fireEvent.press(screen.getByRole('checkbox', { name: last.product_name }));
  const choice = { out: new Set([last.product_id]), typed: {} };
  await createReorderPOs(ordersOf(groupsOf(rows, ''), choice, plenty().main.id, 'təklif'));
  const before = company.tables.purchaseOrders.length;
  await act(async () => fireEvent.press(make));
  await screen.findByText(/^Bu arada dəyişib/);
  expect(company.tables.purchaseOrders).toHaveLength(before);
  expect(screen.getByRole('checkbox', { name: last.product_name })).not.toBeChecked();
});

test('what was typed and unticked stays when the orders are refused', async () => {
  show(ReorderScreen);
  const make = await screen.findByRole('button', { name: /sifariş yarat$/ });
  const [first, second] = (await fetchReorderRows()).filter((row) => row.preferred_supplier_id);
  await type(first.product_name, '7');
  fireEvent.press(screen.getByRole('checkbox', { name: second.product_name }));
  company.faults.next({ kind: 'status', match: 'POST /reorder/create-pos', status: 409, code: 'unknown_location' });
  asked = [];
  await act(async () => fireEvent.press(make));
  await screen.findByRole('alert');
  await waitFor(() => expect(asked).toContain('GET /reorder/suggestions'));
  await waitFor(() => expect(make).toBeEnabled());
  expect(screen.getAllByLabelText(first.product_name).at(-1)?.props.value).toBe('7');
  expect(screen.getByRole('checkbox', { name: second.product_name })).not.toBeChecked();
});
