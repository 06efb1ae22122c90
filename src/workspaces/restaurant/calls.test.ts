import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { colleagueBooks, signInAs } from 'demo/testing';
import { startAs } from 'demo/user';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { createCount, fetchCount, postCount, saveCount } from './counts';
import { closeDay, fetchDaySummary, retryPosting } from './day';
import { setDeliveryStatus, setLineStatus } from './kitchen';
import { addLine, fetchOpenOrders, fetchOrder, payOrder, sendToKitchen, voidLine } from './orders';
import { createRequisition, fetchRequisitions, requisitionToPo } from './requisitions';
import { createReservation, setReservationStatus } from './reservations';
import { createTransfer, createWaste, fetchRestStock } from './stock';
import { createTable, fetchTables, rotateTableQr, tableBody } from './tables';

beforeAll(() => initI18n());
let company: Company;
let rid: string;
beforeEach(async () => {
  company = await startAs('restaurant-manager');
  rid = company.tables.restaurants[0].id;
});
const drop = (match: string) => company.faults.next({ kind: 'drop', match: `POST /restaurant/${match}` });
const refusal = (work: Promise<unknown>) =>
  work.then(
    () => null,
    (e) => e.detail?.code ?? e,
  );
const orderAt = async (code: string) => (await fetchOpenOrders(rid)).find((one) => one.table_code === code)!;

test('what is written once is there once, though the answer is lost', async () => {
  const { tables, books } = company;
  const [{ product_id, on_hand }] = (await fetchRestStock(rid)).rows;
  const [store, main] = [tables.restaurants[0].location_id, tables.locations[0].id];
  const left = () => books.stock.qty(product_id, store) - Number(on_hand);
  books.stock.move({ product_id, location_id: main, delta: 5, reason: 'opening' });
  const unit = tables.products.find(({ id }) => id === product_id)!.unit;

  const writes: [path: string, table: Row[], work: () => Promise<unknown>][] = [
    [
      'waste',
      tables.restWaste,
      () => createWaste({ restaurant_id: rid, product_id, qty: '1.5', uom: unit, reason: 'quality', notes: null }),
    ],
    [
      'transfers',
      tables.restTransfers,
      () =>
        createTransfer({
          restaurant_id: rid,
          from_location_id: main,
          to_location_id: store,
          lines: [{ product_id, qty: '2' }],
        }),
    ],
    [
      'requisitions',
      tables.requisitions,
      () =>
        createRequisition({
          restaurant_id: rid,
          needed_by: null,
          note: null,
          lines: [{ product_id, qty: '4', uom: unit }],
        }),
    ],
    [
      'frontdesk/reservations',
      tables.reservations,
      () =>
        createReservation({
          ...{ restaurant_id: rid, customer_name: 'İlahə', phone: null, res_date: '2030-01-02' },
          ...{ res_time: '19:00:00', guests: 2, occasion: null },
        }),
    ],
    ['counts', tables.restCounts, () => createCount(rid)],
    [
      `restaurants/${rid}/tables`,
      tables.restTables,
      () => createTable(rid, tableBody({ area_id: null, code: 'N1', name: null, capacity: 2, active: true })),
    ],
  ];
  for (const [path, table, work] of writes) {
    const before = table.length;
    drop(path);
    await work();
    expect([path, table.length]).toEqual([path, before + 1]);
  }
  expect(left()).toBeCloseTo(0.5, 3);
});

test('each step is taken once though the answer is lost, and a second time refused', async () => {
  const [reservation] = company.tables.reservations;
  drop('frontdesk/reservations');
  await setReservationStatus(rid, reservation as never, 'confirmed');
  expect(reservation.status).toBe('confirmed');

  const table = (await fetchTables(rid))[0];
  drop('tables');
  await rotateTableQr(rid, table);
  const { qr_token } = (await fetchTables(rid))[0];
  expect(qr_token).not.toBe(table.qr_token);

  const delivery = (await fetchOpenOrders(rid)).find((one) => one.delivery_status === 'ready')!;
  drop('pos/orders');
  expect(await setDeliveryStatus(delivery.id, 'dispatched')).toMatchObject({ delivery_status: 'dispatched' });

  const [line] = (await orderAt('T01')).lines;
  drop('pos/lines');
  await setLineStatus(rid, line.id, 'ready');
  drop('pos/lines');
  await setLineStatus(rid, line.id, 'served');
  expect((await orderAt('T01')).lines[0].status).toBe('served');

  const [posting] = company.tables.restOrders.filter((one) => one.posting_error);
  drop('sync');
  await retryPosting(posting.id);
  expect(posting.posting_error).toBeUndefined();
});

test('a bill is paid in parts, each of them once', async () => {
  const { id, total } = await orderAt('T01');
  const part = { type: 'card', amount: '20.00', tip: '2' } as const;
  drop('pos/orders');
  await payOrder(id, part);
  await payOrder(id, { type: 'cash', amount: String(Number(total) - 20), tip: '0' });
  const paid = await fetchOrder(id);
  expect(paid).toMatchObject({ payment_status: 'paid', paid_total: total });
  expect(paid.payments.map(({ type, tip }) => [type, Number(tip)])).toEqual([
    ['card', 2],
    ['cash', 0],
  ]);
  expect(await refusal(payOrder(id, part))).toBe('bad_status');
});

/** A colleague sends the same a moment before the next write arrives; `then` something else may happen. */
const colleagueIsQuicker = (then = () => {}) => {
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    company.fetch = fetch;
    await fetch(request.clone());
    then();
    return fetch(request);
  };
};

describe('two waiters at one table', () => {
  const dish = async (name: string) => {
    const item = company.tables.menuItems.find((one) => one.name === name)!;
    const { id: order_id } = await orderAt('T01');
    return { item, line: { order_id, menu_item_id: item.id, name, modifiers: [] } };
  };

  test('who takes the money for a bill that was just paid is told so', async () => {
    const { id, total } = await orderAt('T01');
    colleagueIsQuicker();
    expect(await refusal(payOrder(id, { type: 'cash', amount: String(total), tip: '0' }))).toBe('bad_status');
    expect((await fetchOrder(id)).payments).toHaveLength(1);
  });

  test("a part of the bill that never arrived is not mistaken for a colleague's equal one", async () => {
    const { id } = await orderAt('T01');
    const part = { type: 'card', amount: '15.00', tip: '0' } as const;
    company.faults.next({ kind: 'dead', match: 'POST /restaurant/pos/orders' });
    await expect(payOrder(id, part)).rejects.toThrow();
    await post(`/restaurant/pos/orders/${id}/pay`, part); // a colleague's
    const again = payOrder(id, part);
    await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/Kart · \d\d:\d\d · 15,00/));
    pressAlert('Xeyr');
    await again;
    expect((await fetchOrder(id)).payments).toHaveLength(2);
  });

  test("a colleague's last portion is not taken for one's own", async () => {
    const { item, line } = await dish('Ayran');
    colleagueIsQuicker(() => {
      item.available = false;
    });
    expect(await refusal(addLine(line))).toBe('item_unavailable');
  });

  test('a dish without an answer holds up no other one', async () => {
    const [{ line }, { line: other }] = [await dish('Çoban salatı'), await dish('Ayran')];
    company.faults.next({ kind: 'status', status: 504, match: 'POST /restaurant/pos/orders' });
    await expect(addLine(line)).rejects.toThrow();
    await addLine(other);
    expect((await fetchOrder(line.order_id)).lines.at(-1)?.name).toBe(other.name);
  });

  test('a dish that never arrived is not mistaken for what a colleague has added', async () => {
    const [{ line }, { item: other }] = [await dish('Ayran'), await dish('Çoban salatı')];
    phone.alerts = [];
    colleagueBooks(company, { menu_item_id: other.id });
    await expect(addLine(line)).rejects.toThrow();
    expect(phone.alerts).toEqual([]);
    await addLine(line);
    expect((await fetchOrder(line.order_id)).lines.slice(-2).map(({ name }) => name)).toEqual([other.name, line.name]);
  });
});

test('who carries off goods that a colleague has just taken is told so', async () => {
  const { tables, books } = company;
  const [{ product_id }] = (await fetchRestStock(rid)).rows;
  const [to_location_id, from_location_id] = [tables.restaurants[0].location_id, tables.locations[0].id];
  const there = books.stock.qty(product_id, from_location_id);
  books.stock.move({ product_id, location_id: from_location_id, delta: 5 - there, reason: 'opening' });
  const before = tables.restTransfers.length;
  colleagueIsQuicker();
  const lines = [{ product_id, qty: '5' }];
  const sent = createTransfer({ restaurant_id: rid, from_location_id, to_location_id, lines });
  await expect(sent).rejects.toMatchObject({ status: 409 });
  expect(tables.restTransfers).toHaveLength(before + 1);
});

test('only what was added goes to the kitchen, and a colleague who was quicker is named', async () => {
  const order = await orderAt('T01');
  drop('pos/orders');
  const sent = await sendToKitchen(order.id);
  expect(sent.lines.map(({ status }) => status)).toEqual(['preparing', 'served', 'served', 'sent']);

  const [, salad] = order.lines;
  await signInAs(company, 'head-waiter');
  await voidLine(order.id, salad.id, 'Səhv masa');
  await signInAs(company, 'restaurant-manager');
  expect(await refusal(voidLine(order.id, salad.id, 'Gec gəldi'))).toBe('bad_status');
});

test('a count changes the stock once it is posted with each of its lines', async () => {
  const { id, lines } = await createCount(rid).then((made) => fetchCount(made.id));
  const counted = lines.map((line) => ({ id: line.id, counted_qty: '7' }));
  await saveCount(id, counted.slice(1));
  expect(await refusal(postCount(id, counted.slice(1)))).toBe('incomplete');
  await saveCount(id, counted);
  drop('counts');
  expect((await postCount(id, counted)).status).toBe('posted');
  expect((await fetchRestStock(rid)).rows.every((row) => Number(row.on_hand) === 7)).toBe(true);
});

test('a requisition is bought once', async () => {
  const { purchaseOrders, suppliers } = company.tables;
  const asked = (await fetchRequisitions(rid)).find(({ status }) => status === 'approved')!;
  const before = purchaseOrders.length;
  drop('requisitions');
  const number = await requisitionToPo(asked, suppliers[0].id);
  expect(purchaseOrders).toHaveLength(before + 1);
  expect(purchaseOrders.map(({ doc_no }) => doc_no)).toContain(number);

  const next = (await fetchRequisitions(rid)).find(({ status }) => status === 'submitted')!;
  colleagueIsQuicker();
  expect(await refusal(requisitionToPo(next, suppliers[0].id))).toBe('wrong_status');
  expect(purchaseOrders).toHaveLength(before + 2);
});

test('a day with open orders is closed by force alone, and takes no more orders', async () => {
  const { business_date } = await fetchDaySummary(rid);
  expect(await refusal(closeDay(rid, business_date, false))).toBe('open_exceptions');
  drop('dayclose');
  await closeDay(rid, business_date, true);
  expect((await fetchDaySummary(rid)).already_closed).toBe(true);
  expect(await refusal(closeDay(rid, business_date, true))).toBe('already_closed');
});
