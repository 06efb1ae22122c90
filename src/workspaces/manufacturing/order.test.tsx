import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { find, type Row, uuid } from 'demo/kit';
import { madeId } from 'demo/manufacturing/goods';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import OrderScreen from '@/app/(app)/manufacturing/production/[id]';
import NewOrder from '@/app/(app)/manufacturing/production/new';
import { i18n, initI18n } from '@/i18n/i18n';
import { FINISH, finishOf, isBadFinish, isLast, isNext, leftOf } from './order/operationRules';
import { costOf, isCancellable, lotDay, type OrderCard, stepsOf, usedOf } from './order/rules';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/production/[id]': OrderScreen,
    'manufacturing/production/new': NewOrder,
  },
  '/manufacturing',
);
const orderOf = ({ tables }: Company, n: number) =>
  tables.productionOrders.find(({ id }) => id === uuid(`production order ${n}`)) as Row;

test.each([
  ['7.3.2027', '2027-03-07'],
  ['31.02.2027', '2027-02-31'],
  ['2027-03-07', null],
  [' ', ''],
])('the expiry date "%s" is sent as %s', (typed, day) => expect(lotDay(typed)).toBe(day));

test('an order costs what was planned until something of it is accepted, and nothing once it is cancelled', () => {
  const order = { status: 'released', planned_qty: '4', accepted_qty: '0', planned_total_cost: '0', total_cost: '10' };
  const cost = (more: object) => costOf({ ...order, ...more } as OrderCard);
  expect(cost({})).toEqual({ actual: false, total: 10, unit: 2.5 });
  expect(cost({ planned_total_cost: '20', planned_unit_cost: '5.1' })).toEqual({ actual: false, total: 20, unit: 5.1 });
  expect(cost({ accepted_qty: '1' })).toEqual({ actual: true, total: '10', unit: null });
  expect(cost({ status: 'cancelled' })).toMatchObject({ total: null, unit: null });
});

test('what has begun can no longer be cancelled', () => {
  const order = { status: 'released', receipts: [], materials: [{ issued_qty: '0.000' }], operations: [] };
  const can = (more: object) => isCancellable({ ...order, ...more } as unknown as OrderCard);
  expect(can({})).toBe(true);
  expect([
    can({ materials: [{ issued_qty: '0.5' }] }),
    can({ receipts: [{}] }),
    can({ operations: [{ status: 'done' }] }),
    can({ status: 'completed' }),
  ]).toEqual([false, false, false, false]);
});

test('only numbers are recorded as used, and each step of the work is offered once', () => {
  expect(usedOf({ a: '2,5', b: ' ', c: '3..', d: '12345670' })).toEqual([{ material_id: 'a', qty: '2.5' }]);
  const steps = [20, 10, 10].map((seq, i) => ({ seq, name: `n${i}` }));
  expect(stepsOf(steps).map(({ label }) => label)).toEqual(['10. n1', '20. n0']);
});

test('an English 1,250 is no quantity: it may mean thousands', async () => {
  const typed = { ...FINISH, good: '1,250' };
  expect([isBadFinish(typed), usedOf({ a: '1,250' })]).toEqual([false, [{ material_id: 'a', qty: '1.250' }]]);
  await i18n.changeLanguage('en');
  expect([isBadFinish(typed), usedOf({ a: '1,250' })]).toEqual([true, []]);
  await i18n.changeLanguage('az');
});

test('a new order takes its recipe along, and its card follows', async () => {
  const company = await startAs('production-head');
  open('/production/new');
  await pressButton(/^Məhsul/);
  await type('Axtar', 'Kərəli xəmir');
  await press('Kərəli xəmir (yarımfabrikat)');
  await type('Planlaşdırılan miqdar', '2,5');
  expect(await screen.findByText(/^Partiyanın material dəyəri/)).toBeTruthy();
  await pressButton('Sifariş yarat');
  expect(await screen.findByText('Material tələbatı')).toBeTruthy();
  const [made] = company.tables.productionOrders;
  expect(made).toMatchObject({ product_id: madeId('dough'), planned_qty: '2.500', status: 'draft', due_date: null });
  expect(made.bom_id).toBeTruthy();
});

test('goods are received once though the answer is lost, and reach the warehouse when quality has passed them', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 9);
  const there = () => company.books.stock.qty(order.product_id, order.fg_location_id);
  const before = there();
  const cost = () => Number(find(company.tables.products, order.product_id).cost_price);
  const usual = cost();
  open(`/production/${order.id}`);
  await pressButton('Hazır məhsulu qəbul et');
  expect(await screen.findByText('Qəbul miqdarını daxil edin.')).toBeTruthy();
  await type('Qəbul edilib', '512345670'); // the scanner has typed behind the 5
  await pressButton('Hazır məhsulu qəbul et');
  expect(await screen.findByText('Miqdar düzgün deyil.')).toBeTruthy();
  await type('Qəbul edilib', '5,5');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/production-orders' });
  await pressButton('Qəbul et və tamamla');
  await type('Rədd miqdarı', '1,5');
  expect(order).toMatchObject({ status: 'completed', accepted_qty: '5.500', receipts: [{ qc_status: 'pending' }] });
  expect(there()).toBe(before);
  await pressButton('QC təsdiqlə');
  expect(await screen.findByRole('button', { name: 'Sifarişi bağla' })).toBeTruthy();
  expect(there()).toBe(before + 4);
  expect(order).toMatchObject({ accepted_qty: '4.000', rejected_qty: '1.500', qc_status: 'partial' });
  expect(Number(order.unit_cost)).toBeGreaterThan(usual);
  expect(cost()).toBeGreaterThan(usual); // the average with what was there
});

test('goods that a colleague has rejected meanwhile are not told as passed', async () => {
  const company = await startAs('production-head');
  const order = company.tables.productionOrders.find(({ qc_status }) => qc_status === 'pending') as Row;
  open(`/production/${order.id}`);
  await screen.findByRole('button', { name: 'QC təsdiqlə' });
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.method === 'POST') Object.assign(order, { rejected_qty: '1.000', qc_hold_qty: '0.000' });
    return fetch(request);
  };
  company.faults.next({ kind: 'dead', match: 'POST /manufacturing/production-orders' });
  await pressButton('QC təsdiqlə');
  expect(await screen.findByText('Yadda saxlanmadı')).toBeTruthy();
});

test('what a colleague has recorded as used shows before it is written over', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 9);
  const line = order.materials.find((one: Row) => one.component_product_id);
  open(`/production/${order.id}`);
  await pressButton('İstifadəni qeyd et');
  await type('İstifadə', '3', 0);
  line.consumed_qty = '7.0000';
  await pressButton('Yadda saxla');
  expect(await screen.findByText(i18n.t('mobile.common.changed'))).toBeTruthy();
  expect(line.consumed_qty).toBe('7.0000');
});

test('another product takes the place of as much as is needed by now', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 10);
  const [line] = order.materials;
  open(`/production/${order.id}`);
  await pressButton(/^Komponent/);
  await press(line.component_name);
  line.required_qty = '77.0000';
  await pressButton('Əvəz et');
  expect(await screen.findByText(i18n.t('mobile.common.changed'))).toBeTruthy();
  await pressButton('Əvəz et');
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Əvəz et' })).toBeNull());
  expect(line.required_qty).toBe('77.0000');
});

test('the owner approves his own order only with a reason', async () => {
  const company = await startAs('owner');
  const order = orderOf(company, 10);
  open(`/production/${order.id}`);
  await pressButton('Təsdiqə göndər');
  await pressButton('Təsdiqlə');
  const approve = await screen.findByRole('button', { name: 'Səbəblə təsdiqlə' });
  expect(approve.props.accessibilityState.disabled).toBe(true);
  await type(/^Öz sifarişinizi/, 'Növbədə başqası yoxdur');
  await pressButton('Səbəblə təsdiqlə');
  await waitFor(() => expect(order.status).toBe('approved'));
});

test('what is reserved for one order is not there for another; issued, it has left the warehouse', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 10);
  const [line] = order.materials;
  const there = () => company.books.stock.qty(line.component_product_id, order.source_location_id);
  const before = there();
  open(`/production/${order.id}`);
  await pressButton('Buraxılış');
  await pressButton('Rezerv et');
  await waitFor(() => expect(order.status).toBe('material_reserved'));
  expect(there()).toBe(before);
  await pressButton('Materialları ver');
  await waitFor(() => expect(order.status).toBe('in_production'));
  expect(there()).toBeCloseTo(before - Number(line.required_qty), 3);
  expect(line.reserved_qty).toBe('0.0000');
});

test('what an operation has used meanwhile does not pass for the materials that were to be issued', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 10);
  Object.assign(order, { status: 'released' });
  open(`/production/${order.id}`);
  await screen.findByRole('button', { name: 'Materialları ver' });
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.method === 'POST') order.materials[0].issued_qty = '1.0000';
    return fetch(request);
  };
  company.faults.next({ kind: 'dead', match: 'POST /manufacturing/production-orders' });
  await pressButton('Materialları ver');
  expect(await screen.findByText('Yadda saxlanmadı')).toBeTruthy();
});

test('whoever buys what is short a second time is asked first', async () => {
  const company = await startAs('planner');
  const order = orderOf(company, 3);
  const bought = () => company.tables.purchaseOrders.length;
  const before = bought();
  const buy = async () => {
    await pressButton(/^Təchizatçı/);
    await press('Abşeron Süd Zavodu');
    await pressButton('Alış sifarişi yarat');
  };
  open(`/production/${order.id}`);
  await buy();
  expect(await screen.findByText(/^Alış sifarişi AS-\d+ yaradıldı \(\d+\.\d\d ₼\)$/)).toBeTruthy();
  expect(bought()).toBe(before + 1);
  await buy();
  await told('Alış sifarişi yarat');
  expect(bought()).toBe(before + 1);
});

test('each operation works on what the one before has passed on', () => {
  const step = (seq: number, status: string, done_qty: string, scrap_qty = '0') => ({
    ...{ seq, status, done_qty, scrap_qty, planned_qty: '12.3' },
  });
  const all = [
    step(10, 'done', '12.3'),
    step(20, 'done', '11.1', '1.2'),
    step(30, 'paused', '2.1', '0.1'),
    step(30, 'pending', '0'),
    step(40, 'ready', '0'),
    step(50, 'cancelled', '0'),
  ];
  expect(all.map((one) => isNext(one, all))).toEqual([false, false, true, true, false, false]);
  expect(all.map((one) => isLast(one, all))).toEqual([false, false, false, false, true, true]);
  expect(all.map((one) => leftOf(one, all))).toEqual([0, 0, 8.9, 11.1, 11.1, 11.1]);
  expect(['', '0', '1,1', '12'].map((scrap) => leftOf(all[3], all, scrap))).toEqual([11.1, 11.1, 10, 0]);
});

test('a reason goes only with scrap, a batch only with the last operation', () => {
  const form = { ...FINISH, good: ' ', scrap: '0,5', reason: 'damage' as const, lot: ' P-1 ' };
  const sent = { qty_good: '7', qty_scrap: '0.5', scrap_reason: 'damage', lot_no: null, expiry_date: null };
  expect(finishOf(form, 7, null)).toMatchObject(sent);
  const last = finishOf({ ...form, good: '6,5', scrap: '' }, 7, { expiry: '2027-03-07' });
  expect(last).toMatchObject({ qty_good: '6.5', qty_scrap: '0', scrap_reason: null, lot_no: 'P-1', minutes: null });
});

test('the office finishes the operations once each, and with the last one the goods are there', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 7);
  const steps = company.tables.productionSteps.filter(({ po_id }) => po_id === order.id);
  const waiting = steps.filter(({ status }) => status !== 'done');
  open(`/production/${order.id}`);
  await press('Əməliyyatlar');
  await pressButton('Bitir');
  waiting[0].done_qty = '4.000'; // recorded on the shop floor meanwhile
  await pressButton('Əməliyyatı bitir');
  expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor' });
  await pressButton('Əməliyyatı bitir');
  await waitFor(() => expect(waiting[0]).toMatchObject({ status: 'done', done_qty: steps[0].done_qty }));
  for (const step of waiting.slice(1)) {
    await pressButton('Bitir');
    if (step === waiting.at(-1)) {
      await type('Son istifadə', '30.02.2027', 0);
      await pressButton('Əməliyyatı bitir');
      expect(await screen.findByText(/^Tarixi gün\.ay\.il/)).toBeTruthy();
      await type('Son istifadə', '28.02.2027', 0);
    }
    await pressButton('Əməliyyatı bitir');
    await waitFor(() => expect(step.status).toBe('done'));
  }
  expect(order.receipts).toMatchObject([{ accepted_qty: steps[0].done_qty, expiry_date: '2027-02-28' }]);
});

test('a finished operation is corrected with a reason; what stays empty stays as it was', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 7);
  const [step] = company.tables.productionSteps.filter(({ po_id }) => po_id === order.id);
  const { done_qty } = step;
  open(`/production/${order.id}`);
  await press('Əməliyyatlar');
  await pressButton('Düzəliş');
  await type('Faktiki vaxt, dəq', '95');
  await type('Səbəb', 'ab ');
  const save = await screen.findByRole('button', { name: 'Düzəlişi saxla' });
  expect(save.props.accessibilityState.disabled).toBe(true);
  await type('Səbəb', 'Saat səhv idi');
  await pressButton('Düzəlişi saxla');
  await waitFor(() => expect(step).toMatchObject({ work_min: '95.0', done_qty }));
});

test('another routing brings its own operations', async () => {
  const company = await startAs('planner');
  const order = orderOf(company, 3);
  const steps = () => company.tables.productionSteps.filter(({ po_id }) => po_id === order.id);
  const [first] = company.tables.routings.filter((one) => one.active && one.product_id === order.product_id);
  const other = {
    ...first,
    id: 'short',
    name: 'Qısa yol',
    is_default: false,
    operations: first.operations.slice(0, 1),
  };
  company.tables.routings.push(other as Row);
  expect(steps().length).toBeGreaterThan(1);
  open(`/production/${order.id}`);
  await press('Əməliyyatlar');
  await pressButton(/^Marşrut(?!u)/);
  await press('Qısa yol');
  await pressButton('Marşrutu tətbiq et');
  await waitFor(() => expect(steps()).toHaveLength(1));
  expect(order.routing_id).toBe('short');
});
