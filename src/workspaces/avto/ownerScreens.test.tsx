import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import AvtoLayout from '@/app/(app)/avto/_layout';
import AvtoApprovals from '@/app/(app)/avto/approvals';
import ScrapScreen from '@/app/(app)/avto/car/scrap';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { cellText, shortMonths, tableOf } from './figure/cells';
import { mobileLink } from './figures';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  { 'avto/_layout': AvtoLayout, 'avto/approvals': AvtoApprovals, 'avto/car/scrap': ScrapScreen },
  '/avto',
);

test('a price is refused with a reason, and the request leaves the list', async () => {
  const { tables } = await startAs('car-owner');
  const asked = tables.avtoApprovals.find((one) => one.status === 'pending')!;
  open('/approvals');
  expect(await screen.findByRole('button', { name: 'Rədd et' })).toBeDisabled();
  await type('Rədd səbəbi', ' Ucuzdur ');
  await pressButton('Rədd et');
  expect(await screen.findByText('Burada sorğu yoxdur')).toBeTruthy();
  expect(asked).toMatchObject({ status: 'rejected', decision_note: 'Ucuzdur' });
});

test('a case is closed with the money for the metal that was typed and not saved', async () => {
  const { tables } = await startAs('car-owner');
  const scrap = tables.avtoScraps[0];
  open(`/car/scrap?id=${scrap.vehicle_id}`);
  await type('Metaldan gəlir, AZN', '850');
  await press('Utilizasiyanı bağla');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  phone.alerts[0].buttons?.at(-1)?.onPress?.();
  expect(await screen.findByText('Bağlanıb')).toBeTruthy();
  expect(scrap).toMatchObject({ status: 'closed', metal_amount: '850.00' });
});

test('a case stays open while a part is typed that it does not have yet', async () => {
  const { tables } = await startAs('car-owner');
  const scrap = tables.avtoScraps[0];
  open(`/car/scrap?id=${scrap.vehicle_id}`);
  await type('Ad', 'Mühərrik');
  await press('Utilizasiyanı bağla');
  await screen.findByText(/^“Çıxarılan hissə”: orada yazdığınız hələ qeydə alınmayıb/);
  expect([scrap.status, phone.alerts]).toEqual(['open', []]);
});

test('what a colleague has noted for the metal shows before another sum takes its place', async () => {
  const { tables } = await startAs('car-owner');
  const scrap = tables.avtoScraps[0];
  open(`/car/scrap?id=${scrap.vehicle_id}`);
  await type('Metaldan gəlir, AZN', '850');
  scrap.metal_amount = '900.00';
  await press('Utilizasiyanı bağla');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  phone.alerts[0].buttons?.at(-1)?.onPress?.();
  expect(await screen.findByText('900,00 ₼')).toBeTruthy();
  expect(scrap).toMatchObject({ status: 'open', metal_amount: '900.00' });
});

test.each([
  ['/avto/deals/AB-12', '/avto/sales/deal/AB-12'],
  ['/avto/service/orders/0f', '/avto/service/order/0f'],
  ['/avto/deals/ab?x=1', null],
  ['/avto/parts/..', null],
  ['', null],
])('the link %p leads to %p', (link, route) => expect(mobileLink(link)).toBe(route));

test('a file has numbers as spreadsheets here read them, and says why a row is left out', () => {
  const excluded = [{ job: 'Yağ', norm: 1, comeback: false, reason: 'no_timer' }];
  const rows = [{ job: 'Əyləc', norm: 2.5, comeback: true }];
  expect(tableOf({ columns: ['job', 'norm', 'comeback'], rows, excluded, totals: {} })).toEqual([
    ['İş', 'Norma, saat', 'Təkrar', 'Səbəb'],
    ['Əyləc', '2,5', '✓', ''],
    ['Yağ', '1', '', 'Taymer işlədilməyib'],
  ]);
  expect([cellText('pct', 0), cellText('aged', false), cellText('stage', 'prep')]).toEqual(['0%', '', 'Hazırlıqda']);
});

test('June and July differ in three letters', () => expect(shortMonths('az').slice(5, 7)).toEqual(['İyn', 'İyl']));
