import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import FloorScreen from '@/app/(app)/manufacturing/shopfloor';
import FloorOperationScreen from '@/app/(app)/manufacturing/shopfloor/[woId]';
import { getDb } from '@/core/db';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, setOnline } from '@/platform/twins/phone';
import { useFloorStore } from './floorStore';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/index': () => <Text>Hub</Text>,
    'manufacturing/shopfloor/index': FloorScreen,
    'manufacturing/shopfloor/[woId]': FloorOperationScreen,
  },
  '/manufacturing/shopfloor',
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
  open(`/${step.id}`);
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
