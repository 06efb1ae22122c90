import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { madeId } from 'demo/manufacturing/goods';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import { router } from 'expo-router';
import { RefreshControl, Text } from 'react-native';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import FloorScreen from '@/app/(app)/manufacturing/shopfloor';
import FloorOperationScreen from '@/app/(app)/manufacturing/shopfloor/[woId]';
import { getDb } from '@/core/db';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert, setOnline } from '@/platform/twins/phone';
import { floorJobs, loadOperation } from './floorActions';
import { useFloorStore } from './floorStore';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/index': () => <Text>Hub</Text>,
    'manufacturing/shopfloor/index': FloorScreen,
    'manufacturing/shopfloor/[woId]': FloorOperationScreen,
  },
  '/manufacturing',
);

const OVEN = uuid('work center SOBA-1');
let company: Company;
beforeEach(async () => {
  newPhone();
  network(true);
  useFloorStore.setState({ wcId: OVEN, loaded: true, operator: null, idleMin: 5, lastTouch: Date.now() });
  company = await startAs('kiosk');
  await (await getDb()).exec('DELETE FROM outbox; DELETE FROM read_cache');
});
function network(online: boolean) {
  setOnline(online);
  useSyncStore.getState().patch({ online });
}
const running = () => company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
async function signIn(pin: string) {
  for (const digit of pin) await press(digit);
  await pressButton('Daxil ol');
}
const logs = (step: Row) => company.tables.floorLogs.filter((log) => log.wo_id === step.id);

test('two operators at one terminal work on without a network, and each piece arrives once, in the right name', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Hazır', '7');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' }); // booked, the answer is lost
  await pressButton('Miqdarı qeyd et');
  expect(await screen.findByText(/^Planşetdə saxlanıldı/)).toBeTruthy();
  expect(screen.getByText('7')).toBeTruthy();

  await act(async () => network(false));
  await type('+ Hazır', '2,5');
  await pressButton('Miqdarı qeyd et');
  expect(await screen.findByText('9.5')).toBeTruthy();
  await act(async () => useFloorStore.getState().setOperator(null));
  await act(async () => network(true));
  await signIn('3333');
  expect(await screen.findByText('9.5')).toBeTruthy();
  await act(async () => network(false));
  await pressButton('Pauza');
  await press('Təmizlik');
  await pressButton('Dayanmanı qeyd et');
  expect(await screen.findByText('Dayanma')).toBeTruthy();

  await act(async () => network(true));
  await act(drainOutbox);
  await waitFor(() => expect(step).toMatchObject({ done_qty: '9.500', status: 'paused' }));
  expect(logs(step).at(-1)).toMatchObject({ kind: 'downtime', downtime_reason_id: uuid('downtime reason cleaning') });
});

test('goods are received once though the answer was lost, with what was recorded while the panel stood open', async () => {
  const step = running();
  const { po_id } = step;
  for (const other of company.tables.productionSteps)
    if (other.po_id === po_id && other !== step) other.status = 'done';
  const order = company.tables.productionOrders.find(({ id }) => id === po_id) as Row;
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Bitir');
  expect(await screen.findByDisplayValue('30')).toBeTruthy();
  await type('+ Hazır', '20');
  await pressButton('Miqdarı qeyd et');
  expect(await screen.findByDisplayValue('10')).toBeTruthy();

  step.scrap_qty = '1.000'; // by a colleague
  await pressButton('Bitir');
  expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
  expect(step.status).toBe('in_progress');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' });
  await pressButton('Bitir');
  expect(await screen.findByText(/^Cavab gəlmədi/)).toBeTruthy();
  await pressButton('Bitir');
  expect(await screen.findByText('Bu əməliyyat artıq bağlanıb.')).toBeTruthy();
  expect(step).toMatchObject({ status: 'done', done_qty: '29.000', operator_name: 'Samirə Quliyeva' });
  expect(order.receipts).toHaveLength(1);
});

test('what was done under a pass that has run out is told whole, and holds up nothing behind it', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await screen.findByText('Bişirmə', { exact: false });
  await act(async () => network(false));
  await type('+ Hazır', '4');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText('4');
  company.tables.floorPasses[0].expires_at = new Date(0).toISOString();
  await act(async () => useFloorStore.getState().setOperator(null));
  await act(async () => network(true));
  await signIn('3333');
  await act(async () => network(false));
  await type('+ Hazır', '5');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText(/^Planşetdə saxlanıldı/);
  await act(async () => network(true));
  await act(drainOutbox);
  expect(step.done_qty).toBe('5.000');
  expect(await screen.findByText(/Hazır 4 · Samirə Quliyeva/)).toBeTruthy();
  expect(screen.queryByText(/^Planşetdə saxlanıldı/)).toBeNull();
  expect(screen.getByText(/Operator girişinin vaxtı bitib/)).toBeTruthy();
  await pressButton('Sil');
  await told('Telefondan silinsin?'); // a colleague may have done it
  await act(async () => pressAlert('Sil'));
  await waitFor(async () => expect(await floorJobs()).toEqual([]));
});

test('what a pass that ran out has held up goes out once its operator signs in again, and only once', async () => {
  const step = running();
  const signOut = () => act(async () => useFloorStore.getState().setOperator(null));
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Hazır', '4');
  const { operator } = useFloorStore.getState();
  const holdsUntil = (expires_at?: string) =>
    act(async () => useFloorStore.setState({ operator: { ...operator!, expires_at } }));
  await holdsUntil(new Date(0).toISOString()); // it runs out while the answer, which is lost, is waited for
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' });
  await pressButton('Miqdarı qeyd et');
  await screen.findByText(/^Planşetdə saxlanıldı/);
  await holdsUntil(operator?.expires_at);
  await act(async () => network(false));
  await type('+ Hazır', '3');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText('7');
  company.tables.floorPasses[0].expires_at = new Date(0).toISOString();
  await act(async () => network(true));
  await act(drainOutbox);
  expect(step.done_qty).toBe('4.000');
  await signOut();
  await signIn('3333');
  await screen.findByText(/Hazır 3 · Samirə Quliyeva/);
  expect(step.done_qty).toBe('4.000'); // a colleague's pass is not for it
  await signOut();
  await signIn('2222');
  await waitFor(() => expect(step.done_qty).toBe('7.000'));
  expect(await screen.findByText('7')).toBeTruthy();
});

test('what a colleague has recorded elsewhere is not finished a second time', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Hazır', '2');
  await pressButton('Bitir');
  expect(await screen.findByDisplayValue('30')).toBeTruthy();
  step.done_qty = '25.000';
  await pressButton('Bitir');
  expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
  expect(await screen.findByDisplayValue('5')).toBeTruthy();
  await pressButton('Bitir');
  expect(await screen.findByText('Bu əməliyyat artıq bağlanıb.')).toBeTruthy();
  expect(step.done_qty).toBe('30.000');
  expect(screen.queryByText(/^Qeyd olunmadı/)).toBeNull(); // the finish has them
});

test('broken pieces that are typed and not recorded are not finished as good ones', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Brak', '2');
  await press('Qırılıb');
  await pressButton('Bitir');
  await pressButton('Bitir');
  expect(await screen.findByText(/^“Qeyd et”/)).toBeTruthy();
  await pressButton('Miqdarı qeyd et');
  await type('Əlavə brak', '1');
  await press('Qırılıb');
  await pressButton('Material', 0);
  await pressButton('Material', 0);
  await pressButton('Bitir');
  expect(screen.getByLabelText('Əlavə brak').props.value).toBe('1');
  await pressButton('Bitir');
  await waitFor(() => expect(step).toMatchObject({ status: 'done', done_qty: '27.000', scrap_qty: '3.000' }));
});

test('a finish that was half filled before a pause proposes what is left now', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Bitir');
  await type('Əlavə hazır miqdar', '20');
  await pressButton('Pauza');
  await press('Təmizlik');
  await pressButton('Dayanmanı qeyd et');
  await pressButton('Davam et');
  await type('+ Hazır', '15');
  await pressButton('Miqdarı qeyd et');
  await waitFor(() => expect(step.done_qty).toBe('15.000'));
  await pressButton('Bitir');
  expect(screen.getByLabelText('Əlavə hazır miqdar').props.value).toBe('15');
});

test('an operation is finished with what the one before has passed on, also when that ended a moment ago', async () => {
  const step = running();
  const [first] = company.tables.productionSteps.filter(({ po_id }) => po_id === step.po_id);
  first.status = 'in_progress';
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Bitir');
  expect(await screen.findByDisplayValue('30')).toBeTruthy();
  Object.assign(first, { status: 'done', done_qty: '28.000', scrap_qty: '2.000' });
  await pressButton('Bitir');
  expect(await screen.findByText(/^Bu arada dəyişib/)).toBeTruthy();
  expect(await screen.findByDisplayValue('28')).toBeTruthy();
  await pressButton('Bitir');
  await waitFor(() => expect(step).toMatchObject({ status: 'done', done_qty: '28.000' }));
});

test('pieces and materials typed when a colleague had finished the operation stay in view, with why they were refused', async () => {
  const step = running();
  const order = company.tables.productionOrders.find(({ id }) => id === step.po_id) as Row;
  order.materials[0].operation_seq = step.seq;
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Hazır', '12');
  await pressButton('Material', 0);
  await type(/^Faktiki sərf/, '5', 0);
  await pressButton('Bitir');
  await type('Əlavə hazır miqdar', '17');
  step.status = 'done';
  await pressButton('Miqdarı qeyd et');
  await screen.findByText(/bu addım mümkün deyil/);
  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh());
  expect(await screen.findByText(/^Qeyd olunmadı: Hazır 12 · Hazır 17 · .+ 5$/)).toBeTruthy();
  expect(screen.getByText(/bu addım mümkün deyil/)).toBeTruthy();
});

test('each of two operations is finished without a network, though nothing was changed in either panel', async () => {
  const started = ({ status }: Row) => ['in_progress', 'paused'].includes(status);
  const steps = company.tables.productionSteps.filter(started).slice(0, 2);
  open('/shopfloor');
  await signIn('2222');
  for (const step of steps) {
    await act(async () => router.navigate(`/manufacturing/shopfloor/${step.id}`));
    await screen.findByText(`· ${step.name}`, { exact: false });
    await act(async () => network(false));
    await pressButton('Bitir');
    await pressButton('Bitir');
    await screen.findByText(/^Planşetdə saxlanıldı/);
    await act(async () => network(true));
    await act(drainOutbox);
    await waitFor(() => expect(step.status).toBe('done'));
  }
});

test('what waits in the queue can be worked on without a network, though nobody has opened it before', async () => {
  const step = running();
  open('/shopfloor');
  await signIn('2222');
  await screen.findByText('SOBA-1 · Soba xətti');
  await waitFor(async () => {
    const kept = "SELECT 1 FROM read_cache WHERE key LIKE '%/work-orders/' || ?";
    expect(await (await getDb()).first(kept, step.id)).toBeTruthy();
  });
  await act(async () => network(false));
  await act(async () => router.navigate(`/manufacturing/shopfloor/${step.id}`));
  await type('+ Hazır', '3');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText(/^Planşetdə saxlanıldı/);
});

test('an operation opened without a network says how many there are once the network is back', async () => {
  const step = running();
  const last = Math.max(
    ...company.tables.productionSteps.filter((one) => one.po_id === step.po_id).map((one) => one.seq),
  );
  await loadOperation(step.id, null);
  useFloorStore.setState({ operator: { user_id: null, name: 'Samirə' } });
  network(false);
  open(`/shopfloor/${step.id}`);
  await screen.findByText(`${step.seq}/${step.seq}`, { exact: false });
  await act(async () => network(true));
  await act(() => jest.advanceTimersByTimeAsync(20_000));
  await screen.findByText(`${step.seq}/${last}`, { exact: false });
});

test('a finish that is refused when it arrives says what has to be done first', async () => {
  const step = running();
  const [first] = company.tables.productionSteps.filter(({ po_id }) => po_id === step.po_id);
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await screen.findByLabelText('+ Hazır');
  await act(async () => network(false));
  await pressButton('Bitir');
  await pressButton('Bitir');
  await screen.findByText('Bu əməliyyat artıq bağlanıb.');
  first.status = 'in_progress'; // the office has opened it again
  await act(async () => network(true));
  await act(drainOutbox);
  const why = `Əvvəlcə ${first.seq} ${first.name} əməliyyatını bitirin.`;
  expect(await screen.findByText(why, { exact: false })).toBeTruthy();
});

test('a sign-in that was left behind does not put its operator in the place of the next one', async () => {
  open('/shopfloor');
  await act(async () => router.navigate(`/manufacturing/shopfloor/${running().id}`));
  company.faults.next({ kind: 'delay', ms: 4_000, match: 'POST /manufacturing/shopfloor/operator-login' });
  await signIn('2222');
  await act(async () => router.back());
  await signIn('3333');
  await screen.findByText('Operator: Vüqar Abbasov');
  await act(() => jest.advanceTimersByTimeAsync(5_000));
  expect(useFloorStore.getState().operator?.name).toBe('Vüqar Abbasov');
});

test('without a network a terminal knows who has signed in there, but no PIN that the server has refused', async () => {
  const state = useFloorStore.getState;
  open('/shopfloor');
  await signIn('111');
  expect(await screen.findByText('PIN 4-6 rəqəmdən ibarətdir.')).toBeTruthy();
  await signIn('1');
  await waitFor(() => expect(state().operator?.name).toBe('Əli Səmədov'));
  await pressButton('Çıxış');

  company.tables.floorOperators[0].pin = '9999';
  company.faults.next({ kind: 'status', match: 'POST /auth/refresh' }); // the refusal is followed by a dead spot
  await signIn('1111');
  expect(await screen.findByRole('button', { name: 'Daxil ol', disabled: true })).toBeTruthy();
  expect(state().operator).toBeNull();
  await act(async () => network(false));
  await signIn('2222');
  expect(await screen.findByText(/^İnternet yoxdur\. Bu növbədə/)).toBeTruthy();
  await signIn('1111');
  await waitFor(() => expect(state().operator?.name).toBe('Əli Səmədov'));
  await act(async () => state().setOperator(null));

  await act(async () => network(true));
  await act(async () => void (await signInAs(company, 'neighbour')));
  await act(async () => network(false));
  await signIn('1111');
  expect(await screen.findByText(/^İnternet yoxdur\. Bu növbədə/)).toBeTruthy();
  expect(state().operator).toBeNull();
});

test('the old work centre stays until another is chosen, and one that is gone leads to the list', async () => {
  open('');
  await act(async () => router.navigate('/manufacturing/shopfloor'));
  await signIn('2222');
  await pressButton('İş mərkəzini dəyiş');
  expect(await screen.findByText('Bəzək masası')).toBeTruthy();
  await act(async () => router.back());
  expect(await screen.findByText('SOBA-1 · Soba xətti')).toBeTruthy();
  await act(async () => useFloorStore.setState({ operator: null, wcId: uuid('gone') }));
  await signIn('2222');
  await press('Bəzək masası');
  await signIn('2222');
  expect(await screen.findByText('MASA-1 · Bəzək masası')).toBeTruthy();
});

test('who touches a terminal that was left long ago does not work in the name of the one before', () => {
  const left = (minutes: number) => useFloorStore.setState({ operator, lastTouch: Date.now() - minutes * 60_000 });
  const operator = { user_id: null, name: 'Əli' };
  const { touch, check } = useFloorStore.getState();
  left(4.9);
  touch();
  check();
  expect(useFloorStore.getState().operator).toBe(operator);
  left(5.1);
  touch();
  expect(useFloorStore.getState().operator).toBeNull();
});

test('the touch that signs out an operator who left long ago records nothing in his name', async () => {
  const step = running();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await type('+ Hazır', '4');
  const save = screen.getByRole('button', { name: 'Miqdarı qeyd et' });
  await act(async () => {
    useFloorStore.setState({ lastTouch: 0 });
    useFloorStore.getState().touch();
  });
  await act(async () => void fireEvent.press(save)); // the same finger is lifted
  await signIn('2222');
  expect((await screen.findByLabelText('+ Hazır')).props.value).toBe('4');
  expect(step.done_qty).toBe('0.000');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText('Qeyd olundu');
  expect(step.done_qty).toBe('4.000');
});

test('what an operation has used leaves the warehouse once, and more than planned is explained', async () => {
  const step = company.tables.productionSteps.find(({ status }) => status === 'paused') as Row;
  const order = company.tables.productionOrders.find(({ id }) => id === step.po_id) as Row;
  const sugar = order.materials.find((line: Row) => line.component_name.startsWith('Şəkər'));
  const there = () => company.books.stock.qty(sugar.component_product_id, order.source_location_id);
  const before = there();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Material', 0);
  await type(`Faktiki sərf: ${sugar.component_name}`, '5,5');
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/plandan çox sərf üçün səbəb yazın/)).toBeTruthy();
  await type('Plandan çox: səbəb', 'Töküldü');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' });
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/^Cavab gəlmədi/)).toBeTruthy();
  await pressButton('Yadda saxla');
  expect(await screen.findByText('Material sərfi yadda saxlanıldı.')).toBeTruthy();
  expect(there()).toBe(before - 5.5);
});

test('a material beyond the recipe that is corrected after a lost answer is told as booked before more is taken', async () => {
  const step = company.tables.productionSteps.find(({ status }) => status === 'paused') as Row;
  const order = company.tables.productionOrders.find(({ id }) => id === step.po_id) as Row;
  const there = () => company.books.stock.qty(madeId('butter'), order.source_location_id);
  const before = there();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Material', 0);
  await pressButton(/^Material: Seçin/, 0);
  await type('Axtar', 'Kərə yağı');
  await press('Kərə yağı, blok');
  await type('Miqdar', '5', 0);
  await type('Səbəb', 'Xəmir quru idi');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' });
  await pressButton('Yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh()); // what is booked shows meanwhile
  await type('Miqdar', '6', 0);
  await pressButton('Yadda saxla');
  await screen.findByText(/^Əvvəl göndərdiyiniz yazılıb: Kərə yağı, blok · 5 /);
  expect(there()).toBe(before - 5);
});

test('an operation is not finished while used materials or a batch are typed and not saved', async () => {
  const step = company.tables.productionSteps.find(({ status }) => status === 'paused') as Row;
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Material', 0);
  await type(/^Faktiki sərf/, '5', 0);
  await type('Partiya nömrəsi', 'P-7');
  await pressButton('Bitir'); // opens in the place of the materials
  await pressButton('Bitir');
  await screen.findByText(/^“Material”: orada yazdığınız/);
  await pressButton('Material', 0);
  expect(screen.getByDisplayValue('5')).toBeTruthy();
  await pressButton('Ləğv et');
  await pressButton('Bitir');
  await pressButton('Bitir');
  await screen.findByText(/^“Material partiyasını skan et”: orada yazdığınız/);
  expect(step.status).toBe('paused');
  await type('Partiya nömrəsi', '');
  await pressButton('Bitir');
  await waitFor(() => expect(step.status).toBe('done'));
});

test('the next batch that is scanned does not get the quantity of the one before, which is not forgotten', async () => {
  const step = company.tables.productionSteps.find(({ status }) => status === 'paused') as Row;
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await press(/^Seçin/);
  await press('Qoz ləpəsi', 0);
  const lot = () => screen.getByLabelText('Partiya nömrəsi');
  const qty = () => screen.getByLabelText('Miqdar');
  await type('Partiya nömrəsi', 'P-17');
  await type('Miqdar', '5');
  await type('Partiya nömrəsi', 'P-7'); // corrected by hand
  expect(qty().props.value).toBe('5');
  await act(() => jest.advanceTimersByTimeAsync(400)); // until then a scan counts as typed
  await type('Miqdar', '5P-28');
  await act(async () => fireEvent(qty(), 'submitEditing'));
  expect(await screen.findByText(/^“P-7”: orada yazdığınız/)).toBeTruthy();
  expect([lot().props.value, qty().props.value]).toEqual(['P-7', '5']);
  await type('Partiya nömrəsi', 'P'); // of the next one, over the selected text
  await type('Partiya nömrəsi', 'P-28');
  await act(async () => fireEvent(lot(), 'submitEditing'));
  expect(step.lots ?? []).toEqual([]);
  await type('Miqdar', '3');
  await pressButton('Partiyanı əlavə et');
  await waitFor(() => expect(step.lots).toMatchObject([{ lot_no: 'P-28', qty: '3' }]));
});

test('what was typed waits for its operator to enter his PIN anew, and is booked once though the answer was lost', async () => {
  const step = company.tables.productionSteps.find(({ status }) => status === 'paused') as Row;
  const order = company.tables.productionOrders.find(({ id }) => id === step.po_id) as Row;
  const sugar = order.materials.find((line: Row) => line.component_name.startsWith('Şəkər'));
  const there = () => company.books.stock.qty(sugar.component_product_id, order.source_location_id);
  const before = there();
  open(`/shopfloor/${step.id}`);
  await signIn('2222');
  await pressButton('Material', 0);
  await type(`Faktiki sərf: ${sugar.component_name}`, '1,5');
  company.faults.next({ kind: 'drop', match: 'POST /manufacturing/shopfloor/work-orders' });
  await pressButton('Yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    company.fetch = fetch;
    return Response.json({ detail: { code: 'operator_pass_expired' } }, { status: 401 });
  };
  await pressButton('Yadda saxla');
  await screen.findByText(/Operator girişinin vaxtı bitib/);
  await pressButton('Operatorun girişi');
  await signIn('2222');
  expect(await screen.findByDisplayValue('1,5')).toBeTruthy();
  await pressButton('Yadda saxla');
  expect(await screen.findByText('Material sərfi yadda saxlanıldı.')).toBeTruthy();
  expect(there()).toBe(before - 1.5);

  await type('+ Hazır', '2');
  await act(async () => useFloorStore.getState().setOperator(null));
  await signIn('3333');
  expect((await screen.findByLabelText('+ Hazır')).props.value).toBe(''); // what another one has typed is not his
});

test('where no PINs are asked for, the pieces bear the name that was chosen, also without a network', async () => {
  company.tables.mfgSettings[0].tablet_pin_required = false;
  const step = running();
  open(`/shopfloor/${step.id}`);
  await pressButton(/^Operatoru seçin/);
  await press('Vüqar Abbasov');
  await pressButton('Davam et');
  await type('+ Hazır', '3');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText('Qeyd olundu');
  const sent = { qty_good: '3', operator_user_id: company.tables.floorOperators[2].id, operator_name: 'Vüqar Abbasov' };
  await act(async () => network(false));
  await act(async () => useFloorStore.getState().setOperator(null));
  await pressButton(/^Operatoru seçin/);
  await press('Vüqar Abbasov');
  await pressButton('Davam et');
  await type('+ Hazır', '3');
  await pressButton('Miqdarı qeyd et');
  await screen.findByText(/^Planşetdə saxlanıldı/);
  await act(async () => network(true));
  await act(drainOutbox);
  expect(company.tables.received.at(-1)).toMatchObject(sent);
  expect(step.done_qty).toBe('6.000');
});
