import { screen, waitFor } from '@testing-library/react-native';
import { appOf, pressButton, startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { elapsed, TimerCard } from './timerCard';

beforeAll(() => initI18n());

test('time is told in begun hours and whole minutes, never less than none', () => {
  const at = (minutes: number) => Date.parse('2026-03-06T10:00:00Z') + minutes * 60_000;
  const told = [0.98, 61, 27 * 60, -5].map((minutes) => elapsed('2026-03-06T10:00:00Z', at(minutes)));
  expect(told).toEqual(['0:00', '1:01', '27:00', '0:00']);
});

test('a running timer is stopped once, also when the answer is lost', async () => {
  const company = await startAs('seller');
  appOf({ index: () => <TimerCard /> })('/');
  expect(await screen.findByText('1:23')).toBeTruthy();
  company.faults.next({ kind: 'drop', match: 'POST /projects/time/timer' });
  await pressButton('Dayandır');
  await waitFor(() => expect(screen.queryByText('1:23')).toBeNull());
  expect(company.tables.projectTimers).toEqual([]);
});
