import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import OrderScreen from '@/app/(app)/manufacturing/production/[id]';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { auditLabel, auditLines, auditPeople } from './order/auditTexts';
import { costsOf, signed } from './order/costRules';
import { changedDates, endsLate, movable } from './order/planningRules';
import type { OrderCard } from './order/rules';
import { differenceText, reasonFor, unitDifference } from './order/varianceRules';
import type { PoVarianceReport } from './productionOrders';

beforeAll(() => initI18n());

const open = appOf(
  { 'manufacturing/_layout': ManufacturingLayout, 'manufacturing/production/[id]': OrderScreen },
  '/manufacturing',
);
const orderOf = ({ tables }: Company, n: number) =>
  tables.productionOrders.find(({ id }) => id === uuid(`production order ${n}`)) as Row;

test('only dates that were changed are sent, and an emptied one is cleared', () => {
  const order = { planned_start: '2026-11-28T05:00:00Z', due_date: '2026-11-30' };
  const at = '2026-11-28T05:00:00.000Z';
  expect(changedDates(order, at, '2026-11-30')).toEqual({});
  expect(changedDates(order, '', '2026-12-01')).toEqual({ planned_start: null, due_date: '2026-12-01' });
  expect(changedDates({ planned_start: null, due_date: null }, at, '')).toEqual({ planned_start: at });
});

test('an order is late from the first second after its day, by the clock of the phone', () => {
  const late = (...end: [number, number, number, number?, number?, number?]) =>
    endsLate({ due_date: '2026-11-28', planned_end: new Date(...end).toISOString() });
  expect([late(2026, 10, 28, 23, 59, 59), late(2026, 10, 29)]).toEqual([false, true]);
  expect(endsLate({ due_date: '2026-11-28', planned_end: null })).toBe(false);
});

test('a warehouse stays once goods have moved there', () => {
  const lines = (reserved_qty: string) => [{ issued_qty: '0.000', reserved_qty }] as never;
  expect(movable({ materials: lines('0.000'), receipts: [] })).toEqual({ source: true, goods: true });
  expect(movable({ materials: lines('0.5'), receipts: [{}] as never })).toEqual({ source: false, goods: false });
});

test('the planner sets the dates and has the operations placed from what stands in the field', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 5);
  open(`/production/${order.id}`);
  await type('Son tarix', '31.02.2027');
  await pressButton('Tarixləri yadda saxla');
  expect(await screen.findByText(/^Tarixi gg\.aa\.iiii/)).toBeTruthy();
  await type('Son tarix', '5.3.2027');
  await pressButton('Tarixləri yadda saxla');
  await waitFor(() => expect(order.due_date).toBe('2027-03-05'));
  await press('Təcili');
  await waitFor(() => expect(order.priority).toBe(1));
  await type('Plan başlanğıc', '1.3.2027 9.05');
  await pressButton('Plan et');
  expect(await screen.findByText(/^Plan edildi: 01\.03\.2027/)).toBeTruthy();
  expect(order.planned_start >= new Date(2027, 2, 1, 9, 5).toISOString()).toBe(true);
});

test('a start that a colleague has set meanwhile shows before anything is planned from the old one', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 5);
  open(`/production/${order.id}`);
  await screen.findByRole('button', { name: 'Plan et' });
  order.planned_start = '2027-03-01T05:00:00.000Z';
  await pressButton('Plan et');
  expect(await screen.findByText(i18n.t('mobile.common.changed'))).toBeTruthy();
  expect(order.planned_start).toBe('2027-03-01T05:00:00.000Z');
});

test('materials and overhead have cost nothing before an order begins; then the total is that of the server', () => {
  const order = {
    ...{ materials: [], accepted_qty: '0', rejected_qty: '0', scrap_qty: '0', planned_total_cost: '20' },
    ...{ material_cost: '9', labor_cost: '2.1', overhead_cost: '3', subcontract_cost: '0.2', total_cost: '14.3' },
  } as unknown as OrderCard;
  const actual = (more: object) => {
    const { rows, total } = costsOf({ ...order, ...more });
    return [...rows.map((row) => row.actual), total.actual];
  };
  expect(actual({})).toEqual([0, 2.1, 0, 0, 0.2, 2.3]);
  expect(actual({ scrap_qty: '1' })).toEqual([9, 2.1, 0, 3, 0.2, 14.3]);
  expect(actual({ materials: [{ issued_qty: '0', consumed_qty: '0' }], scrap_qty: '1' })[0]).toBe(0);
  expect(costsOf({ ...order, planned_total_cost: '0.00' }).hasPlan).toBe(false);
  expect([-0.004, 0.005, 12, -3.456].map((diff) => signed(diff))).toEqual(['0.00', '+0.01', '+12.00', '-3.46']);
});

test('the audit trail names what the catalogue knows, and makes other codes readable', () => {
  expect(['issued', 'status:in_production', 'status:on_hold', 'wo.split_done'].map(auditLabel)).toEqual([
    'Material verildi',
    'Status dəyişdi: İstehsalda',
    'Status dəyişdi: On hold',
    'Wo split done',
  ]);
  expect(auditPeople({ action: '', actor: 'owner', actor_role: 'owner' })).toBe('Sahibkar');
  expect(auditPeople({ action: '', actor: 'A. Əliyev', actor_role: 'manager' })).toBe('A. Əliyev · (Menecer)');
  const materials = [{ name: 'Un', planned: '2.000', issued: '2.100', variance: '0.000' }];
  expect(auditLines({ materials, reason: 'zay' })).toEqual(['Un: Plan 2.000 → Verilib 2.100', 'Səbəb zay']);
  const before = { minutes: '30.0', good: '4', scrap: '0' };
  expect(auditLines({ seq: 10, operation: 'Bişirmə', good: '5.000', scrap: 0, minutes: 0, before })).toEqual([
    '10 Bişirmə · Yararlı 5 · Vaxt, dəq 0',
    'Əvvəl: Vaxt, dəq 30 · Yararlı 4 · Brak 0',
  ]);
});

test('a file is added with its kind, shows in the list and in the audit trail, and can be removed', async () => {
  const company = await startAs('production-head');
  const order = orderOf(company, 5);
  phone.files['file://a'] = 'pH 6,8';
  phone.picked = { uri: 'file://a', name: 'analiz.txt', mimeType: '' };
  open(`/production/${order.id}`);
  await press('Sertifikat');
  await pressButton('Yüklə');
  expect(await screen.findByText('analiz.txt')).toBeTruthy();
  expect(order.attachments).toMatchObject([{ file_name: 'analiz.txt', kind: 'coa' }]);
  expect(await screen.findByText('Fayl əlavə edildi')).toBeTruthy();
  await pressButton('Sil: analiz.txt');
  await told('Fayl silinsin?');
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(order.attachments).toEqual([]));
});

test('a difference to the plan is explained by what the server knows of it', () => {
  const labor = { operation: 'Bişirmə', actual_min: '95.0', planned_min: '80.0', downtime_min: '10' };
  const material = {
    product: '',
    parts: [
      { k: 'price', pct: 2 },
      { k: 'usage', pct: null },
    ],
  } as never;
  const reasons = { labor, material, downtime_min: '4', overhead_pct: '7.500' };
  expect([
    reasonFor('material', '1', reasons),
    reasonFor('machine', '-1', reasons),
    reasonFor('labor', '1', { downtime_min: '4' }),
    reasonFor('overhead', '1', reasons),
    reasonFor('material', '0.004', reasons),
    reasonFor('material', '1', {}),
  ]).toEqual([
    'qiymət +2.0%, sərfiyyat —',
    'Bişirmə: faktiki 95 dəq, plan 80 dəq, dayanma 10 dəq',
    'dayanma 4 dəq',
    'normativ 7.5%',
    null,
    null,
  ]);
});

test('without a planned cost a unit has a difference but no share; without an actual one it has neither', () => {
  expect(unitDifference({ planned_unit_cost: '0', actual_unit_cost: '2.5' })).toEqual({ diff: 2.5, share: null });
  expect(unitDifference({ planned_unit_cost: '2', actual_unit_cost: null })).toEqual({ diff: null, share: null });
  const report = { planned_unit_cost: '2', actual_unit_cost: '2.5', diff_total: '10', diff_pct: null };
  expect(differenceText(report as PoVarianceReport)).toBe('+25.0%');
  expect(differenceText({ ...report, diff_pct: '25' } as PoVarianceReport)).toBe('+25.0% · cəmi 10.00 ₼ (+25.0%)');
});

test('the variance of an order is read when somebody opens it', async () => {
  const company = await startAs('production-head');
  const done = company.tables.productionOrders.find(({ status }) => status === 'completed') as Row;
  open(`/production/${done.id}`);
  await press('Maya dəyəri fərqi');
  expect(await screen.findByText('Mühasibat yazılışları')).toBeTruthy();
  expect(screen.getAllByText(/^Bitməmiş istehsal$/)).toHaveLength(1);
});
