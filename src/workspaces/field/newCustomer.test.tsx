/*
 * Runs the new customer form and the list of requests against a demo company, and checks what
 * reaches its tables, what stays in the outbox and what the agent is told. The phone, the stores
 * and the company are set up anew before each test, which then works the screens through the small
 * helpers below. The helpers find fields and buttons by their Azerbaijani texts, so a reworded
 * translation breaks them.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { renderRouter } from 'expo-router/testing-library';
import NewCustomer from '@/app/(app)/field/new-customer';
import Requests from '@/app/(app)/field/requests';
import { unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import '@/workspaces/services';
import { useFieldInbox } from './inbox';
import { normalPhone } from './newCustomer';

beforeAll(() => initI18n());

// "99 450 12 34" has just nine digits, so its 99 is kept and +994 put before it. "+994 050 123 45
// 67" loses first the country and then the zero. A foreign number with a plus only loses its
// spaces, and fewer than nine digits give null.
test.each([
  ['050 123 45 67', '+994501234567'],
  ['+994 50 123 45 67', '+994501234567'],
  ['994501234567', '+994501234567'],
  ['+994 050 123 45 67', '+994501234567'],
  ['99 450 12 34', '+994994501234'],
  ['+90 532 123 45 67', '+905321234567'],
  ['+994', null],
  ['50 123 45', null],
])('the number %s is sent as %s', (typed, sent) => expect(normalPhone(typed)).toBe(sent));

let company: Company;
// The inbox and sync stores live outside the screens, so unmounting a screen doesn't clear them.
// They are reset here to keep one test from leaking into the next.
beforeEach(async () => {
  newPhone();
  useFieldInbox.getState().reset();
  useSyncStore.getState().patch({ online: true });
  company = startCompany();
  await signInAs(company, 'agent');
  await settleScope();
});

/**
 * The last two routes are mere destinations and draw nothing, but the router needs them to land
 * somewhere when the form navigates on.
 */
const routes = {
  'field/new-customer': NewCustomer,
  'field/requests': Requests,
  'field/customers': () => null,
  'field/[id]': () => null,
};
const open = (url: string) => renderRouter(routes, { initialUrl: url });
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const fill = (name: string, number = '050 777 88 99') => {
  type('Biznesin adı', name);
  type('Telefon', number);
};
/**
 * The button is awaited because it may not be there at the first render. The async act lets
 * promise callbacks started by the press run, but the outcome still has to be awaited separately.
 */
const send = async () => {
  const button = await screen.findByRole('button', { name: 'Sorğunu göndər' });
  await act(async () => void fireEvent.press(button));
};
/**
 * Passes as soon as there is one alert, so it is good only for the first of a test; later alerts
 * are awaited by their title.
 */
const asked = () => waitFor(() => expect(phone.alerts).not.toHaveLength(0));
const queued = () => unsyncedJobs('create_customer_request');
const received = (name: string) => company.tables.customerRequests.filter((row) => row.name === name);

test('a similar customer is asked about before the request goes', async () => {
  const [known] = company.tables.customers;
  open('/field/new-customer');
  fill(known.name);
  await send();
  await asked();
  expect(phone.alerts.at(-1)?.message).toBe(`${known.name} · ${known.address} · eyni ad`);
  // Nothing may arrive while the question is open. The row appears only once the agent has
  // insisted.
  expect(received(known.name)).toHaveLength(0);
  await act(async () => pressAlert('Yenə də göndər'));
  await waitFor(() => expect(received(known.name)).toHaveLength(1));
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Sorğu göndərildi'));
});

test('where the office does not decide, the customer is there at once and his card opens', async () => {
  // The setting is changed before the form opens, and the button then reads "Müştəri yarat" in
  // place of "Sorğunu göndər", which is why the send helper can't be used here.
  company.tables.settings[0].customer_request_approval = false;
  const view = open('/field/new-customer');
  fill('«Dərhal» Market');
  const button = await screen.findByRole('button', { name: 'Müştəri yarat' });
  await act(async () => void fireEvent.press(button));
  await asked();
  expect(phone.alerts.at(-1)).toMatchObject({ title: 'Müştəri yaradıldı', message: '«Dərhal» Market' });
  // The id exists only once the company has made the customer, so the expected path is taken from
  // its table.
  const made = company.tables.customers.find(({ name }) => name === '«Dərhal» Market');
  await waitFor(() => expect(view.getPathname()).toBe(`/field/${made?.id}`));
});

test('a number that another agent serves is refused with what to do, and nothing is kept', async () => {
  const agent = company.people.find((person) => person.key === 'agent');
  // Finds a customer of a different agent. Only his number is typed, under a new name, so it is
  // the number that causes the refusal.
  const other = company.tables.customers.find((row) => row.expeditor_id !== agent?.id);
  open('/field/new-customer');
  fill('«Yeni» Market', other?.phone);
  await send();
  await screen.findByText('Bu nömrə ilə müştəri başqa ekspeditordadır. Administratora müraciət edin.');
  // requestCustomer throws a refusal on and queues only other failures, so the outbox has to be
  // empty.
  expect(await queued()).toHaveLength(0);
});

test('a request whose answer was lost is queued, and not called refused when it has arrived', async () => {
  // Only the answer gets lost; the request itself reaches the company. For requestCustomer that is
  // no refusal, so it keeps the request for another try.
  company.faults.next({ kind: 'drop', match: 'POST /field/customer-requests' });
  open('/field/new-customer');
  fill('«Sakit» Kafe');
  await send();
  await asked();
  expect(phone.alerts.at(-1)?.title).toBe('Sorğu telefonda saxlanıldı');
  expect(await queued()).toHaveLength(1);
  await drainOutbox(); // the server refuses it as a repeat
  expect(await queued()).toHaveLength(0);
  // The request has been sent twice, yet there is one row, and the refused repeat doesn't stay
  // behind as a failed job.
  expect(received('«Sakit» Kafe')).toHaveLength(1);
});

test('what waits or was refused stands above the requests, until a corrected one has arrived', async () => {
  // Offline, requestCustomer queues the request without trying the server, so the similar name
  // comes to light only when the outbox is drained further down.
  useSyncStore.getState().patch({ online: false });
  const [known] = company.tables.customers;
  const view = open('/field/new-customer');
  fill(known.name);
  await send();
  await asked();
  // Each screen is unmounted before the next one opens, so that the queries of screen don't look
  // at two routers.
  view.unmount();
  useSyncStore.getState().patch({ online: true });

  const inbox = open('/field/requests');
  await screen.findByText('Göndərilməyi gözləyir');
  await act(drainOutbox);
  await screen.findByText('Göndərilmədi');
  await screen.findByText('Oxşar müştəri var.');
  // The refused request is about a customer, so it must vanish when "Sifariş" is pressed.
  await act(async () => void fireEvent.press(screen.getByText('Sifariş')));
  expect(screen.queryByText('Göndərilmədi')).toBeNull();
  inbox.unmount();

  const again = open('/field/new-customer');
  fill(known.name);
  await send();
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Oxşar müştəri var'));
  await act(async () => pressAlert('Yenə də göndər'));
  await waitFor(() => expect(received(known.name)).toHaveLength(1));
  again.unmount();
  // The refused job from the first part is still in the outbox here. It goes once the list is
  // open, since a request with the same name, phone and address has now arrived.
  open('/field/requests');
  await waitFor(async () => expect(await queued()).toHaveLength(0));
});
