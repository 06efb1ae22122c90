import { act, screen, waitFor } from '@testing-library/react-native';
import { day } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import MyWork from '@/app/(app)/manage/hr/my/index';
import NewOwnTrip from '@/app/(app)/manage/hr/my/new-trip';
import Trips from '@/app/(app)/manage/hr/trips/index';
import NewTrip from '@/app/(app)/manage/hr/trips/new';
import TripPay from '@/app/(app)/manage/hr/trips/pay';
import { initI18n } from '@/i18n/i18n';
import { bodyOf, START, withStart } from './trip';
import { actionsOf } from './tripCard';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manage/hr/my/index': MyWork,
    'manage/hr/my/new-trip': NewOwnTrip,
    'manage/hr/trips/index': Trips,
    'manage/hr/trips/new': NewTrip,
    'manage/hr/trips/pay': TripPay,
  },
  '/manage/hr',
);

test('what is offered for a trip', () => {
  const hr = { writes: true, seesPay: false };
  const payroll = { writes: false, seesPay: true };
  const cases = [
    ['pending', ['reject', 'approve', 'cancel'], ['cancel']],
    ['approved', ['complete', 'cancel'], ['pay']],
    ['completed', [], ['pay']],
    ['rejected', [], []],
    ['cancelled', [], []],
  ] as const;
  for (const [status, ...actions] of cases)
    expect([hr, payroll].map((rights) => actionsOf({ status }, rights))).toEqual(actions);
});

test('the days of a trip are today until chosen; a later start takes the end along', () => {
  const form = { ...START, destination: 'Şəki ', allowance: '12,5' };
  const today = '2026-05-04';
  const wanted = { trip_type: 'DOMESTIC', destination: 'Şəki ', purpose: null, start_date: today, end_date: today };
  expect(bodyOf(form, true, today)).toEqual(wanted);
  const money = { employee_id: null, daily_allowance: '12.5', advance_amount: null };
  expect(bodyOf(form, false, today)).toEqual({ ...wanted, ...money });
  expect(withStart(form, '2026-05-06', today)).toEqual({ start: '2026-05-06', end: '2026-05-06' });
  expect(withStart(form, '2026-05-02', today)).toEqual({ start: '2026-05-02' });
  expect(withStart({ ...form, end: '2026-05-09' }, '2026-05-06', today)).toEqual({ start: '2026-05-06' });
});

test('somebody without any right in the office asks for a trip and finds it among the own ones', async () => {
  const company = await startAs('cashier');
  open('/my');
  await press('Ezamiyyətlər');
  await press('Yeni ezamiyyət');
  await type(/^İstiqamət/, 'Şəki');
  await press('Göndər');
  await press('Ezamiyyətlər');
  expect(await screen.findByText(/ · Şəki$/)).toBeTruthy();
  expect(company.tables.businessTrips[0]).toMatchObject({ destination: 'Şəki', start_date: day(), status: 'pending' });
});

test('who has no employee record sees nobody else’s leave and trips as the own ones', async () => {
  await startAs('hr-adviser');
  open('/my');
  const why = /^İstifadəçinizə işçi kartı bağlanmayıb/;
  expect(await screen.findByText(why)).toBeTruthy();
  expect(screen.queryByText('Yeni məzuniyyət sorğusu')).toBeNull();
  await press('Ezamiyyətlər');
  expect(await screen.findByText(why)).toBeTruthy();
  expect(screen.queryByText(/^EZ-/)).toBeNull();
});

test('what a trip pays, and with it the salary, opens by no link to who may not see amounts', async () => {
  const company = await startAs('hr-clerk');
  const { id } = company.tables.businessTrips.find((one) => one.status === 'approved')!;
  open(`/trips/pay?id=${id}`);
  expect(await screen.findByText('****')).toBeTruthy();
  await act(() => signInAs(company, 'hr-head'));
  expect(await screen.findByText(/^Günlük məbləğ: \d/)).toBeTruthy();
});

test('the office approves a trip and refuses to record one for nobody', async () => {
  const company = await startAs('hr-head');
  const trip = company.tables.businessTrips.find((one) => one.status === 'pending')!;
  open('/trips');
  await press('Təsdiqlə', 0);
  await waitFor(() => expect(trip.status).toBe('approved'));
  await press('Keçmiş ezamiyyəti qeyd et');
  await type(/^İstiqamət/, 'Quba');
  await press('Yadda saxla');
  expect(await screen.findByText('İşçini seçin')).toBeTruthy();
});
