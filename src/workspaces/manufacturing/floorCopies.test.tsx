import { act, screen } from '@testing-library/react-native';
import { type Row, uuid } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs } from 'demo/user';
import FloorScreen from '@/app/(app)/manufacturing/shopfloor';
import { getDb } from '@/core/db';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, setOnline } from '@/platform/twins/phone';
import { floorJobs, loadOperation, loadQueue, sendFloorAction } from './floorActions';
import { signInOperator } from './floorPasses';
import { useFloorStore } from './floorStore';

beforeAll(() => initI18n());

test('a terminal whose Wi-Fi leads nowhere says of when its list is', async () => {
  newPhone();
  useSyncStore.getState().patch({ online: true });
  const center = uuid('work center SOBA-1');
  useFloorStore.setState({ wcId: center, loaded: true, operator: null, idleMin: 5, lastTouch: Date.now() });
  await startAs('kiosk');
  await (await getDb()).exec('DELETE FROM outbox; DELETE FROM read_cache');
  appOf({ 'manufacturing/shopfloor/index': FloorScreen })('/manufacturing/shopfloor');
  for (const digit of '2222') await press(digit);
  await pressButton('Daxil ol');
  await screen.findAllByText(/· Bişirmə/);
  expect(screen.queryByText(/^Server cavab vermir/)).toBeNull();
  setOnline(false);
  await act(async () => void jest.advanceTimersByTime(20_000));
  expect(await screen.findByText(/^Server cavab vermir. Məlumat/)).toBeTruthy();
  expect(screen.getAllByText(/· Bişirmə/)).not.toHaveLength(0);
});

/** Holds the next call until what this gives is called: then its answer comes, or is lost, or it has never arrived. */
function hold(fate: 'answered' | 'lost' | 'unsent') {
  const send = globalThis.fetch;
  return new Promise<() => void>((begun) => {
    globalThis.fetch = async (input, init) => {
      globalThis.fetch = send;
      const answer = fate === 'unsent' ? null : await send(input, init);
      await new Promise<void>((go) => begun(go));
      if (answer && fate === 'answered') return answer;
      throw new TypeError('no connection');
    };
  });
}
async function startFloor() {
  newPhone();
  useSyncStore.getState().patch({ online: true });
  const company = await startAs('kiosk');
  await (await getDb()).exec('DELETE FROM outbox; DELETE FROM read_cache');
  const step = company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
  return { company, step, shown: await loadOperation(step.id, null) };
}
const THREE = { action: 'record', body: { qty_good: '3', qty_scrap: '0' } } as const;
const OPERATOR = { user_id: null, name: 'Samirə' };

test('what was pressed before another user signed in on the terminal stays with the one before', async () => {
  const { company, shown } = await startFloor();
  const lost = hold('unsent');
  const sent = sendFloorAction(shown, THREE, OPERATOR);
  const lose = await lost;
  await signInAs(company, 'owner');
  lose();
  expect(await sent).toMatchObject({ queued: true });
  expect(await floorJobs()).toEqual([]);
  await signInAs(company, 'kiosk');
  expect(await floorJobs()).toHaveLength(1);
});

test('a finish that is still being looked into when a colleague signs in does not go out in his name', async () => {
  const { company, step, shown } = await startFloor();
  const looks = hold('answered');
  const finish = { action: 'finish', body: { qty_good: '3', qty_scrap: '0' } } as const;
  const sent = sendFloorAction(shown, finish, OPERATOR);
  const answer = await looks;
  await signInAs(company, 'cashier'); // who may do nothing here
  answer();
  expect(await sent).toMatchObject({ queued: true });
  expect(step.status).toBe('in_progress');
  await signInAs(company, 'kiosk');
  await drainOutbox();
  expect(step).toMatchObject({ status: 'done', done_qty: '3.000' });
});

test('what was being sent when another company signed in goes out when its own one is back', async () => {
  const { company, step, shown } = await startFloor();
  const lost = hold('unsent');
  const sent = sendFloorAction(shown, THREE, OPERATOR);
  const lose = await lost;
  await signInAs(company, 'neighbour');
  lose();
  await expect(sent).rejects.toThrow();
  await settleScope();
  await signInAs(company, 'kiosk');
  await settleScope();
  expect((await loadOperation(step.id, null)).wo.done_qty).toBe('3');
  await drainOutbox();
  expect(step.done_qty).toBe('3.000');
});

test('pieces that are booked while their answer is on its way are not counted twice by a look meanwhile', async () => {
  const { step, shown } = await startFloor();
  const lost = hold('lost');
  const sent = sendFloorAction(shown, THREE, OPERATOR);
  const lose = await lost;
  const look = loadOperation(step.id, null);
  for (let i = 0; i < 3; i++) await loadQueue(step.work_center_id, null);
  lose();
  expect(await sent).toMatchObject({ queued: true });
  await look;
  expect(step.done_qty).toBe('3.000');
  setOnline(false);
  expect((await loadOperation(step.id, null)).wo.done_qty).toBe('3');
  const { items } = await loadQueue(step.work_center_id, null);
  expect(items.find(({ id }) => id === step.id)?.done_qty).toBe('3');
});

test('pieces refused under an old pass while their operator was signing in go out under the new one', async () => {
  const { company, step, shown } = await startFloor();
  const operator = await signInOperator('2222', null);
  setOnline(false);
  await sendFloorAction(shown, THREE, operator);
  setOnline(true);
  company.tables.floorPasses[0].expires_at = new Date(0).toISOString();
  const refused = hold('answered');
  const delivery = drainOutbox();
  const answer = await refused;
  await signInOperator('2222', null);
  answer();
  await delivery;
  expect(step.done_qty).toBe('3.000');
  expect(await floorJobs()).toEqual([]);
});
