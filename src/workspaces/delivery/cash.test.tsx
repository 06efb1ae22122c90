import { act, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import CourierCashScreen from '@/app/(app)/manage/delivery/cash/[id]';
import CourierReportScreen from '@/app/(app)/manage/delivery/courier-report';
import { post } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { money } from '@/ui/format';

beforeAll(() => initI18n());

let company: Company;
let courier: string;
const cashOf = () => {
  const { money: books } = company.books;
  return books.balance(books.kassaOf({ id: courier })!.id);
};
beforeEach(async () => {
  company = await startAs('dispatcher');
  courier = company.people.find(({ key }) => key === 'courier')!.id;
});

const open = appOf({
  'manage/delivery/cash/[id]': CourierCashScreen,
  'manage/delivery/courier-report': CourierReportScreen,
});
const dl = (name: string) => String(i18n.t([`mobile.deliv2.dl.${name}`, `delivery.${name}`] as never));
const agree = () => act(async () => pressAlert(dl('confirm')));

test('the money is taken over once though the answer is lost', async () => {
  const held = cashOf();
  expect(held).toBeGreaterThan(0);
  open(`/manage/delivery/cash/${courier}`);
  await press(dl('close_day_confirm'));
  company.faults.next({ kind: 'drop', match: 'POST /delivery/couriers' });
  await agree();
  await screen.findByText(new RegExp(`${money(held)}.*${money(held)}.*${money(0)}`));
  expect(cashOf()).toBe(0);
  expect(screen.getByLabelText(dl('cash_received')).props.value).toBe('0');
});

test('a sum that is corrected after a lost answer yields to what the courier holds by then', async () => {
  const held = cashOf();
  open(`/manage/delivery/cash/${courier}`);
  await type(dl('cash_received'), '1');
  await press(dl('close_day_confirm'));
  losesAnswer(company, '/close-day', 'GET /delivery/couriers', 'POST /delivery/couriers');
  await agree();
  await screen.findByText(i18n.t('mobile.common.booked.unknown'));
  company.faults.clear();
  await type(dl('cash_received'), String(held));
  await press(dl('close_day_confirm'));
  await agree();
  await screen.findByText(new RegExp(i18n.t('mobile.common.booked.earlier_as', { what: '.*1,00 ₼' })));
  expect(Number(screen.getByLabelText(dl('cash_received')).props.value.replace(',', '.'))).toBeCloseTo(held - 1);
});

test('after more than the books know was handed in, nothing is proposed and nothing is left from earlier days', async () => {
  open(`/manage/delivery/cash/${courier}`);
  await type(dl('cash_received'), String(cashOf() + 8.37));
  await press(dl('close_day_confirm'));
  await agree();
  await screen.findByText(new RegExp(`qaldı ${money(-8.37)}`));
  expect(screen.getByLabelText(dl('cash_received')).props.value).toBe('');
  expect(screen.queryByText(/əvvəlki günlərdən/)).toBeNull();
});

test('goods that the courier brings back meanwhile are not taken over unseen', async () => {
  open(`/manage/delivery/cash/${courier}`);
  await press(dl('close_day_confirm'));
  const held = cashOf();
  const order = company.tables.deliveries.find(
    ({ courier_id, status }) => courier_id === courier && status === 'on_the_way',
  );
  Object.assign(order!, { status: 'returned', stock_out: true, restocked_at: null });
  await agree();
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(cashOf()).toBe(held);
});

test('in the report, what a colleague has taken over meanwhile is not taken a second time', async () => {
  const held = cashOf();
  open('/manage/delivery/courier-report');
  await type(dl('cash_received'), '-5', 0);
  expect(screen.getAllByRole('button', { name: dl('close_day') })[0]).toBeDisabled();
  await type(dl('cash_received'), '', 0);
  await press(dl('close_day'), 0);
  await post(`/delivery/couriers/${courier}/close-day`, { amount: String(held), cash_location_id: null });
  await agree();
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(screen.getAllByLabelText(dl('cash_received'))[0].props.placeholder).toBe('0.00');
  expect(cashOf()).toBe(0);
});
