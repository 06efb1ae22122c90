import { act, screen } from '@testing-library/react-native';
import { uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs } from 'demo/user';
import FloorScreen from '@/app/(app)/manufacturing/shopfloor';
import { getDb } from '@/core/db';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, setOnline } from '@/platform/twins/phone';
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
