import { act, screen } from '@testing-library/react-native';
import { type Row, uuid } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs } from 'demo/user';
import FloorScreen from '@/app/(app)/manufacturing/shopfloor';
import { getDb } from '@/core/db';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, setOnline } from '@/platform/twins/phone';
import { floorJobs, loadOperation, sendFloorAction } from './floorActions';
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

test('what was pressed before another user signed in on the terminal stays with the one before', async () => {
  newPhone();
  useSyncStore.getState().patch({ online: true });
  const company = await startAs('kiosk');
  await (await getDb()).exec('DELETE FROM outbox; DELETE FROM read_cache');
  const step = company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
  const shown = await loadOperation(step.id, null);
  const send = globalThis.fetch;
  const lost = new Promise<() => void>((begun) => {
    globalThis.fetch = () => new Promise((_, fail) => begun(() => fail(new TypeError('no connection'))));
  });
  const body = { qty_good: '3', qty_scrap: '0' };
  const sent = sendFloorAction(shown, { action: 'record', body }, { user_id: null, name: 'Samirə' });
  const lose = await lost;
  globalThis.fetch = send;
  await signInAs(company, 'owner');
  lose();
  expect(await sent).toMatchObject({ queued: true });
  expect(await floorJobs()).toEqual([]);
  await signInAs(company, 'kiosk');
  expect(await floorJobs()).toHaveLength(1);
});
