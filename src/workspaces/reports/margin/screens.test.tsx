import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, scrollToEnd, startAs, told, type } from 'demo/user';
import { router, Stack } from 'expo-router';
import { FlatList, Text } from 'react-native';
import ProductMarginDetail from '@/app/(app)/manage/reports/product-margin/[id]';
import ProductMargin from '@/app/(app)/manage/reports/product-margin/index';
import ProductMarginSettings from '@/app/(app)/manage/reports/product-margin/settings';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { usePmFilters } from './filterStore';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});
const HOME = '/manage/reports/product-margin';
const SCREENS = {
  'manage/reports/product-margin/index': ProductMargin,
  'manage/reports/product-margin/[id]': ProductMarginDetail,
  'manage/reports/product-margin/settings': ProductMarginSettings,
  'manage/purchasing/orders/[id]': () => <Text>the draft</Text>,
};
const open = appOf(SCREENS, HOME);
const refresh = () => act(async () => void screen.UNSAFE_getByType(FlatList).props.refreshControl.props.onRefresh());
const amount = () => screen.getByLabelText('Miqdar').props.value;

test('what is advised is ordered from a vendor that is chosen, in the quantity typed last', async () => {
  for (const product of company.tables.products) product.preferred_supplier_id = null;
  const app = open('');
  await press('Tövsiyələr');
  await press(/^Sifariş et \d/);
  await press('Alış sifarişi yarat', 0);
  await act(async () => pressAlert('Alış sifarişi yarat'));
  await told(/təchizatçısı yoxdur/);

  await screen.findByText('Aylar üzrə satış və proqnoz'); // the page of the product
  const { id } = app.getSearchParams();
  screen.unmount();
  open(`/${id}`);
  await screen.findByText('Aylar üzrə satış və proqnoz');
  await scrollToEnd();
  const suggested = amount();
  expect(Number(suggested)).toBeGreaterThan(0);
  company.faults.next({ kind: 'delay', match: 'GET /reports/product-margin/products', ms: 500 });
  await refresh();
  await type('Miqdar', '2,5');
  await act(async () => void jest.advanceTimersByTime(1000));
  expect(amount()).toBe('2,5'); // the answer was asked for before
  await refresh();
  await waitFor(() => expect(amount()).toBe(suggested));

  await type('Miqdar', '24');
  await press('Alış sifarişi yarat');
  await told(/təchizatçısı yoxdur/);
  expect(amount()).toBe('24');
  await press('—');
  const vendor = company.tables.suppliers.find((one) => one.active !== false)!;
  await press(new RegExp(`^${vendor.name}`));
  await press('Alış sifarişi yarat');
  await screen.findByText('the draft');
  const order = company.tables.purchaseOrders[0];
  expect(order).toMatchObject({ supplier_id: vendor.id, status: 'draft' });
  expect(order.lines.map((line: Row) => [line.product_id, Number(line.qty)])).toEqual([[id, 24]]);
  expect(phone.alerts.at(-1)?.title).toContain(order.doc_no);
});

test('an order is made once though its answer is lost, and the next one waits for new advice', async () => {
  const app = open('');
  const drafts = () => company.tables.purchaseOrders.filter((one) => one.status === 'draft').length;
  const before = drafts();
  await press('Tövsiyələr');
  await press(/^Sifariş et \d/);
  await press(/^Sifariş edin: /, 0);
  const { id } = app.getSearchParams();
  screen.unmount();
  appOf({ _layout: () => <Stack />, ...SCREENS }, HOME)(`/${id}`);
  await scrollToEnd();
  company.faults.next({ kind: 'drop', match: 'POST /reports/product-margin' });
  company.faults.next({ kind: 'dead', match: 'GET /reports/product-margin/products', times: 2 });
  await press('Alış sifarişi yarat');
  await screen.findByText('the draft');
  expect(drafts()).toBe(before + 1);

  await act(async () => router.back());
  const button = () => screen.getAllByRole('button', { name: 'Alış sifarişi yarat' }).at(-1);
  await waitFor(() => expect(button()).toBeDisabled());
  await press('Alış sifarişi yarat');
  expect(drafts()).toBe(before + 1);
});

test('while the drafts are looked through, the pressed button works, the others wait, and one order comes of it', async () => {
  open('');
  const drafts = () => company.tables.purchaseOrders.filter((one) => one.status === 'draft').length;
  const [before, alerts] = [drafts(), phone.alerts.length];
  await press('Tövsiyələr');
  await press(/^Sifariş et \d/);
  company.faults.next({ kind: 'delay', match: 'GET /purchase', ms: 5000 });
  await press('Alış sifarişi yarat', 0);
  const [first, second] = screen.getAllByRole('button', { name: 'Alış sifarişi yarat' });
  expect(first).toBeBusy();
  expect(second).toBeDisabled();
  expect(second).not.toBeBusy();
  await press('Alış sifarişi yarat', 0);
  await press('Alış sifarişi yarat', 1);
  await act(async () => void jest.advanceTimersByTime(6000));
  expect(phone.alerts).toHaveLength(alerts + 1);
  await act(async () => pressAlert('Alış sifarişi yarat'));
  await screen.findByText('the draft');
  expect(drafts()).toBe(before + 1);
});

test('a grouping that does not come can be taken back, with the figures still there', async () => {
  open('');
  await screen.findByText('Satılan miqdar');
  company.faults.next({ kind: 'dead', match: 'GET /reports/product-margin' });
  await press('Kateqoriya');
  await screen.findByText('Hesabat açılmadı. Yenidən cəhd edin.');
  expect(screen.getByText('Satılan miqdar')).toBeTruthy();
  await press('Məhsul');
  await screen.findAllByText(/ABC A$/);
  await press('Kateqoriya');
  await screen.findAllByText(/^\d+ məhsul$/);
});

test('another user begins without the filters of the one before', async () => {
  usePmFilters.getState().set({ search: 'çay', location_id: 'of another company' });
  await signInAs(company, 'manager');
  expect(Object.keys(usePmFilters.getState().f)).toEqual(['date_from', 'date_to', 'compare']);
});

test('a colleague who has changed a threshold meanwhile is not overwritten', async () => {
  const [settings] = company.tables.marginSettings;
  open('/settings');
  await type('Çatdırılma müddəti', '12,5');
  settings.safety_days = 9;
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada/);
  expect(settings.lead_days).toBe(7);
  await press('Yadda saxla');
  await waitFor(() => expect(settings).toMatchObject({ lead_days: 12.5, safety_days: 9, abc_a: 80 }));
});
