import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { watchOf } from 'demo/manager/reorderWatch';
import { appOf, press, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import { Text } from 'react-native';
import InboxScreen from '@/app/(app)/notifications/index';
import PreferencesScreen from '@/app/(app)/notifications/settings';
import AssignScreen from '@/app/(app)/order-control/[id]/assign';
import CustomerScreen from '@/app/(app)/order-control/[id]/index';
import IntervalScreen from '@/app/(app)/order-control/[id]/interval';
import SnoozeScreen from '@/app/(app)/order-control/[id]/snooze';
import ListScreen from '@/app/(app)/order-control/index';
import { useOrderControlStore } from '@/core/push';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

let company: Company;
let sent: string[];
beforeEach(async () => {
  company = await startAs('owner');
  sent = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    sent.push(`${init?.method ?? 'GET'} ${String(input).replace(/^.*\/api/, '')} ${init?.body ?? ''}`.trim());
    return send(input, init);
  };
});

const open = appOf({
  'manage/finance/tax': () => <Text>Vergi təqvimi</Text>,
  'notifications/index': InboxScreen,
  'notifications/settings': PreferencesScreen,
  'order-control/index': ListScreen,
  'order-control/[id]/index': CustomerScreen,
  'order-control/[id]/assign': AssignScreen,
  'order-control/[id]/interval': IntervalScreen,
  'order-control/[id]/snooze': SnoozeScreen,
});
/** Without the element in a message, which takes seconds to write. */
const gone = (text: string) => waitFor(() => expect(screen.queryByText(text) === null).toBe(true));
const calls = (part: string) => sent.filter((call) => call.includes(part));
const example = (n: number) => watchOf(company).examples[n];

test('the list opens on the late, and only a list of everybody changes the late count of the badges', async () => {
  const late = watchOf(company)
    .list()
    .filter((row) => row.status === 'late').length;
  useOrderControlStore.setState({ late: 0 });
  open('/order-control?status=late');
  await screen.findByText(example(0).name);
  expect(calls('/reorder/customers')).toEqual(['GET /reorder/customers?limit=500&status=late']);
  expect(useOrderControlStore.getState().late).toBe(late);
  fireEvent.changeText(screen.getByPlaceholderText('Ad, telefon və ya mağaza'), example(0).name);
  await gone(example(1).name);
  expect(useOrderControlStore.getState().late).toBe(late);
  await press('Gecikir');
  await waitFor(() => expect(calls('/reorder/customers').at(-1)).not.toContain('status'));
});

test('a task is told to be seen once, and again only after a failure', async () => {
  const customer = example(0);
  const { id } = watchOf(company).read(customer).open_task!;
  const path = `/order-control/${customer.id}?task=${id}&from=notifications`;
  company.faults.next({ kind: 'status', match: `POST /reorder/tasks/${id}/opened` });
  open(path);
  await screen.findByText('Hələ baxılmayıb');
  screen.unmount();
  open(path);
  await screen.findByText(/^Baxılıb/);
  screen.unmount();
  open(path);
  await screen.findByText(/^Baxılıb/);
  expect(calls('/opened')).toHaveLength(2);
});

test('a postponement ends where it is shown', async () => {
  open(`/order-control/${example(2).id}`);
  await screen.findByText(/^Təxirə salınıb · /);
  expect(screen.queryByText(/gün gecikir$/)).toBeNull();
  await press('Təxirə salmanı ləğv et');
  await screen.findByText(/gün gecikir$/);
  expect(screen.queryByText(/^Təxirə salınıb · /)).toBeNull();
});

test('a postponement whose answer is lost is not told as unsaved', async () => {
  const customer = example(4);
  open(`/order-control/${customer.id}/snooze`);
  await press('2 gün');
  company.faults.next({ kind: 'drop', match: `POST /reorder/customers/${customer.id}/snooze` });
  await press('Təxirə sal');
  await screen.findByText(/^Təxirə salınıb · /);
  expect(calls('/snooze')).toHaveLength(1);
});

test('a task whose answer is lost is handed out once', async () => {
  const customer = example(4);
  open(`/order-control/${customer.id}/assign`);
  await type('Qeyd', ' Bu gün zəng et ');
  company.faults.next({ kind: 'drop', match: `POST /reorder/customers/${customer.id}/assign-expeditor` });
  await press('Göndər');
  await screen.findByText('Menecerin tapşırığı');
  expect(calls('/assign-expeditor')).toHaveLength(1);
  expect(watchOf(company).read(customer).open_task?.note).toBe('Bu gün zəng et');
});

test('the suggested interval is saved as such, until it is changed by hand', async () => {
  const customer = example(3);
  const suggested = watchOf(company).read(customer).suggested_interval;
  const source = () => watchOf(company).read(customer).settings;
  open(`/order-control/${customer.id}/interval`);
  await press('Tətbiq et');
  await press('Yadda saxla');
  await waitFor(() => expect(source()).toMatchObject({ interval_days: suggested, interval_source: 'suggested' }));
  screen.unmount();
  open(`/order-control/${customer.id}/interval`);
  await press('Tətbiq et');
  await type('İnterval, gün', '91');
  await press('Yadda saxla');
  expect(await screen.findAllByText('İnterval 1–90 gün, güzəşt 0–10 gün olmalıdır.')).toHaveLength(2);
  await type('İnterval, gün', '12');
  await press('Yadda saxla');
  await waitFor(() => expect(source()).toMatchObject({ interval_days: 12, interval_source: 'manual' }));
});

test('an interval that a colleague has set shows before it is overwritten', async () => {
  const customer = example(3);
  const { settings } = watchOf(company).read(customer);
  open(`/order-control/${customer.id}/interval`);
  await type('İnterval, gün', '12');
  Object.assign(settings, { interval_days: 21, interval_source: 'suggested' });
  await press('Yadda saxla');
  await screen.findByDisplayValue('21');
  await press('Mənim yazdığımı göstər');
  await press('Yadda saxla');
  await waitFor(() => expect(settings).toMatchObject({ interval_days: 12, interval_source: 'manual' }));
});

test('the inbox counts what is read, and offers the next page only after a full one', async () => {
  open('/notifications');
  await screen.findByText('7 oxunmamış');
  await press('Vergi müddəti');
  await screen.findByText('Vergi təqvimi');
  act(() => router.back());
  await screen.findByText('6 oxunmamış');
  await press('Digər');
  await gone('Gecikən müştərilər');
  expect(screen.queryByText('Daha çox göstər')).toBeNull();
  await press('Marşrut dəyişdi'); // only for couriers
  await screen.findByText('Bu bildirişin açılacaq səhifəsi yoxdur.');
  await press('Hamısı');
  await press('Daha çox göstər');
  await gone('Daha çox göstər');
  await press('Hamısını oxunmuş et');
  await screen.findByText('0 oxunmamış');
  expect(screen.queryByLabelText('Oxunmayıb')).toBeNull();
});

test('a wrong time stops only those who want the summary', async () => {
  open('/notifications/settings');
  await type('Səhər xülasəsinin vaxtı', '24:00');
  await press('Yadda saxla');
  await screen.findByText('Vaxtı SS:DD kimi yazın, məsələn 09:00.');
  await press('Yalnız ayrıca bildirişlər');
  await press('Yadda saxla');
  await waitFor(() => expect(calls('PUT')).toHaveLength(1));
  expect(calls('PUT')[0]).not.toContain('summary_time');
});
