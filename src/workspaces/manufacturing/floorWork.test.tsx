import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import MaintenanceRequestScreen from '@/app/(app)/manufacturing/maintenance/[id]';
import MpsScreen from '@/app/(app)/manufacturing/mps';
import Mrp from '@/app/(app)/manufacturing/mrp';
import MrpRun from '@/app/(app)/manufacturing/mrp/run';
import PlanningScreen from '@/app/(app)/manufacturing/planning';
import QualityCheckScreen from '@/app/(app)/manufacturing/quality/checks/[id]';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/index': () => <Text>Hub</Text>,
    'manufacturing/quality/checks/[id]': QualityCheckScreen,
    'manufacturing/maintenance/[id]': MaintenanceRequestScreen,
    'manufacturing/mps': MpsScreen,
    'manufacturing/mrp/index': Mrp,
    'manufacturing/mrp/run': MrpRun,
    'manufacturing/planning': PlanningScreen,
  },
  '/manufacturing',
);
const find = ({ tables }: Company, table: string, name: string) =>
  tables[table].find(({ id }) => id === uuid(name)) as Row;
const CHANGED = /^Bu arada dəyişib/;

test('what a colleague has measured meanwhile is shown before it is decided on, and is not wiped out', async () => {
  const company = await startAs('operator');
  const check = find(company, 'qualityChecks', 'quality check 0');
  open(`/quality/checks/${check.id}`);
  await type('Ölçü: Daxili temperatur', '88,5');
  check.measurements[1].value = '3';
  await press('Keçmədi');
  expect(await screen.findByText(CHANGED)).toBeTruthy();
  expect(check.result).toBe('pending');
  expect(screen.getByDisplayValue('3')).toBeTruthy();
  await press('Keçmədi');
  expect(await screen.findByText(/^Uyğunsuzluq UY-/)).toBeTruthy();
  expect(screen.queryByRole('button', { name: /^Uyğunsuzluq UY-/ })).toBeNull(); // he may not open it
  expect(check).toMatchObject({ result: 'fail', measurements: [{ value: '88.5' }, { value: '3' }] });
});

test('parts typed last leave their store when the work is finished; one that is no number holds it up', async () => {
  const company = await startAs('production-head');
  const request = find(company, 'maintenance', 'maintenance 1');
  const [{ product_id }] = request.parts;
  const there = () => company.books.stock.qty(product_id, request.parts_location_id);
  const before = there();
  open(`/maintenance/${request.id}`);
  await type('Miqdar', '3,,');
  expect((await screen.findByRole('button', { name: 'Bitir' })).props.accessibilityState.disabled).toBe(true);
  await type('Miqdar', '3');
  await pressButton('Bitir');
  await waitFor(() => expect(request.status).toBe('done'));
  expect(there()).toBe(before - 3);
});

test('an operator, who may not open the request he has made, goes back', async () => {
  const company = await startAs('operator');
  open('/maintenance/new');
  await type('Görüləcək iş', 'Kəmər qopub');
  await pressButton(/^Avadanlıq/);
  await press(/^MX-20/);
  await pressButton('Yadda saxla');
  expect(await screen.findByText('Hub')).toBeTruthy();
  expect(company.tables.maintenance[0]).toMatchObject({ title: 'Kəmər qopub', work_center_id: expect.any(String) });
});

test('a rule is ordered for by the quantity that was seen, and by one person', async () => {
  const company = await startAs('planner');
  const rule = find(company, 'reorderRules', 'reorder rule flour');
  const orders = () => company.tables.purchaseOrders.length;
  const before = orders();
  open('/mrp');
  await press('Buğda unu, sex üçün');
  rule.max_level = '5000.000';
  await pressButton('Alış sifarişi yarat (1)');
  expect(await screen.findByText(CHANGED)).toBeTruthy();
  expect(orders()).toBe(before);
  await pressButton('Alış sifarişi yarat (1)');
  expect(await screen.findByText('1 alış sifarişi yaradıldı')).toBeTruthy();
  expect(await screen.findByRole('button', { name: 'Alış sifarişi yarat (0)' })).toBeTruthy();
});

test('the plan of the morning is not created with the quantities of noon; what was unticked stays so', async () => {
  const company = await startAs('planner');
  const orders = () => company.tables.productionOrders.length;
  const before = orders();
  open('/mrp/run');
  const label = async () =>
    (await screen.findByRole('button', { name: /təklifdən sənəd yarat/ })).props.accessibilityLabel;
  const all = Number.parseInt(await label(), 10);
  const boxes = await screen.findAllByRole('checkbox');
  const box = boxes.find(({ props }) => props.accessibilityState.checked)!;
  await act(async () => box.props.onClick());
  expect(Number.parseInt(await label(), 10)).toBe(all - 1);
  for (const rule of company.tables.forecasts) rule.qty = '400.000';
  await pressButton(/təklifdən sənəd yarat/);
  expect(await screen.findByText(CHANGED)).toBeTruthy();
  expect(orders()).toBe(before);
  expect(Number.parseInt(await label(), 10)).toBeLessThan(all);
});

test('forecasts that are not saved are not dropped without a question', async () => {
  const company = await startAs('planner');
  open('/mps');
  const [cell] = await screen.findAllByLabelText(/^Proqnoz Həftə/);
  await type(cell.props.accessibilityLabel, '10,5', 0);
  await press('12 həftə');
  expect(phone.alerts.at(-1)?.title).toBe('Dəyişiklikləri at');
  await act(async () => phone.alerts.at(-1)?.buttons?.[0].onPress?.());
  await pressButton('1 həftəni yadda saxla');
  expect(await screen.findByText('1 həftə yadda saxlandı')).toBeTruthy();
  expect(company.tables.forecasts.at(-1)).toMatchObject({ qty: '10.5' });
});

test('an operation that only changes its work centre keeps its start, also one that a colleague has just given it', async () => {
  const company = await startAs('planner');
  const order = uuid('production order 5');
  const step = company.tables.productionSteps.find(({ po_id, seq }) => po_id === order && seq > 10) as Row;
  const start = new Date().toISOString();
  Object.assign(step, { planned_start: start, planned_end: start }); // nobody knows yet how long it takes
  const po = company.tables.productionOrders.find(({ id }) => id === order) as Row;
  open('/planning');
  await press('Gün');
  await press(`${po.po_no} · ${step.name}`);
  await press(/^MIX-1/);
  const later = new Date(Date.parse(start) + 1_000).toISOString();
  step.planned_start = later;
  await pressButton('Vaxtını dəyiş');
  expect(await screen.findByText(CHANGED)).toBeTruthy();
  expect(step.work_center_id).not.toBe(uuid('work center MIX-1'));
  await pressButton('Vaxtını dəyiş');
  await waitFor(() => expect(step.work_center_id).toBe(uuid('work center MIX-1')));
  expect(step.planned_start).toBe(later);
});
