import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Calendar from '@/app/(app)/service/calendar';
import Quotation from '@/app/(app)/service/quotations/[id]';
import NewQuotation from '@/app/(app)/service/quotations/new';
import Request from '@/app/(app)/service/requests/[id]';
import Settings from '@/app/(app)/service/settings';
import EditTemplate from '@/app/(app)/service/templates/[id]';
import Templates from '@/app/(app)/service/templates/index';
import Order from '@/app/(app)/service/work-orders/[id]';
import Orders from '@/app/(app)/service/work-orders/index';
import NewOrder from '@/app/(app)/service/work-orders/new';
import Schedule from '@/app/(app)/service/work-orders/schedule';
import { initI18n } from '@/i18n/i18n';
import { plannedDays } from './calendar';
import { linesToSend, previewTotal, sentLine, type TypedLine, whyLeftOut, withQty } from './quoteForm';
import { scheduleOf, startOf } from './schedule';
import type { WorkOrderRow } from './workOrders';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('service-dispatcher');
});
const open = appOf(
  {
    'service/calendar': Calendar,
    'service/quotations/[id]': Quotation,
    'service/quotations/new': NewQuotation,
    'service/requests/[id]': Request,
    'service/settings': Settings,
    'service/templates/index': Templates,
    'service/templates/[id]': EditTemplate,
    'service/work-orders/index': Orders,
    'service/work-orders/[id]': Order,
    'service/work-orders/new': NewOrder,
    'service/work-orders/schedule': Schedule,
  },
  '/service',
);
/** What the phone has sent there. */
function bodiesOf(path: string) {
  const bodies: Row[] = [];
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'GET' && request.url.endsWith(path)) bodies.push(await request.clone().json());
    return fetch(request);
  };
  return bodies;
}

test.each([
  ['', '99:99', { at: null }],
  ['24.12.2026', '', { at: '2026-12-24T05:00:00.000Z' }],
  ['5/3/2026', '7:05', { at: '2026-03-05T03:05:00.000Z' }],
  ['31.02.2026', '24:00', 'date'],
  ['24.12.2026', '24:00', 'time'],
  ['24.12.2026', '9:60', 'time'],
])('a start typed as "%s" and "%s"', (day, time, start) => {
  expect(startOf({ day, time })).toEqual(start);
});

test('a planned start that is not touched stays, whatever the clock of the phone', () => {
  const planned_start = '2026-12-31T21:30:00.000Z'; // already the next year in Baku
  const form = scheduleOf({ planned_start, planned_date: '2027-01-01', expected_hours: '2.50' });
  expect(form).toEqual({ day: '01.01.2027', time: '01:30', hours: '2.5' });
  expect(startOf(form)).toEqual({ at: planned_start });
  const dayOnly = scheduleOf({ planned_start: null, planned_date: '2027-01-01', expected_hours: '0.00' });
  expect(dayOnly).toEqual({ day: '01.01.2027', time: '', hours: '' });
});

test('the calendar has the open jobs by day, and marks who is booked twice on one', () => {
  const job = (id: string, planned_date: string | null, technician_id: string | null, status = 'assigned') =>
    ({ id, planned_date, technician_id, status }) as WorkOrderRow;
  const days = plannedDays([
    job('a', '2026-12-25', 'ali'),
    job('b', '2026-12-24T08:00:00Z', 'ali'),
    job('c', '2026-12-24', null),
    job('d', '2026-12-24', 'ali', 'completed'),
    job('e', '2026-12-24', null),
    job('f', '2026-12-25', 'ali', 'invoiced'),
    job('g', null, 'ali'),
  ]);
  expect(days.map(({ day, jobs }) => [day, jobs.map(({ order, clashes }) => order.id + (clashes ? '!' : ''))])).toEqual(
    [
      ['2026-12-24', ['b!', 'c', 'd!', 'e']],
      ['2026-12-25', ['a']],
    ],
  );
});

const line = (description: string, qty: string, price: string): TypedLine => {
  return { key: description, kind: 'service', description, qty, price };
};

test('the total of a quotation is exact while it is typed', () => {
  const fees = { travel: '10', discount: '20', tax: '5' };
  expect(previewTotal([line('a', '2', '100'), line('', '1', '50')], fees)).toBe(245);
  expect(
    previewTotal([line('a', '1,5', '0,1'), line('b', 'x', '7'), line('c', '3', '0.1')], {
      ...{ travel: '', discount: '', tax: '12.000' },
    }),
  ).toBe(0.45);
});

test.each([
  ['Kabel', '1,5', '12,5', null, { qty: '1.5', unit_price: '12.5' }],
  [' Kabel ', '0', '', null, { qty: '1', unit_price: '0' }],
  ['Kabel', '1.2.3', '4', null, { qty: '1', unit_price: '4' }],
  ['Kabel', '1', '12.000', 'bad_price', null],
  ['', '1', '45', 'no_desc', null],
  ['', '1', '', null, null],
])('of a line with "%s", "%s" and "%s" the form says what will be sent', (description, qty, price, why, sent) => {
  const typed = line(description, qty, price);
  expect(whyLeftOut(typed)).toBe(why);
  expect(linesToSend([typed]).map(sentLine)).toEqual(sent ? [{ kind: 'service', description: 'Kabel', ...sent }] : []);
  if (sent) expect(withQty(typed).qty.replace(',', '.')).toBe(sent.qty);
});

test('a work order is opened once though the answer is lost', async () => {
  const { serviceOrders: orders, customers } = company.tables;
  const count = orders.length;
  open('/work-orders/new');
  await type('Plan tarixi', '31.02.2026');
  await pressButton('Sifariş-naryad yarat');
  await screen.findByText('Müştəri seçin');
  await pressButton(/^Müştəri/);
  await press(customers[0].name);
  await pressButton('Sifariş-naryad yarat');
  await waitFor(() => expect(screen.getAllByText('Tarixi düzgün yazın')).toHaveLength(2)); // at its field, and at the end
  await type('Plan tarixi', '5/3/2027');
  await type('Xidmət haqqı', '');
  company.faults.next({ kind: 'drop', match: 'POST /service/work-orders' });
  await pressButton('Sifariş-naryad yarat');
  await screen.findByText('Yoxlama siyahısı');
  expect(orders).toHaveLength(count + 1);
  expect(orders[0]).toMatchObject({ customer_id: customers[0].id, planned_date: '2027-03-05', service_fee: '0.00' });
});

test('a schedule that could not be loaded is not deleted by its empty form', async () => {
  const [order] = company.tables.serviceOrders;
  const { planned_start } = order;
  company.faults.next({ kind: 'dead', match: 'GET /service/work-orders' });
  open(`/work-orders/schedule?id=${order.id}`);
  await screen.findByText('Məlumat yüklənmədi');
  expect(screen.queryByRole('button', { name: 'Yadda saxla' })).toBeNull();
  await pressButton('Yenidən cəhd et');
  await type('Neçə saat çəkəcək', '3,5');
  await pressButton('Yadda saxla');
  await screen.findByText('Yoxlama siyahısı');
  expect(order).toMatchObject({ planned_start, expected_hours: '3.50' });
});

test('a request becomes one work order, a colleague being quicker', async () => {
  const { serviceRequests, serviceOrders } = company.tables;
  const request = serviceRequests[0];
  open(`/requests/${request.id}`);
  await screen.findByRole('button', { name: 'Sifariş-naryad yarat' });
  const count = serviceOrders.length;
  request.work_order_id = serviceOrders[3].id;
  await pressButton('Sifariş-naryad yarat');
  expect(await screen.findByRole('button', { name: 'Sifariş-naryadı aç' })).toBeTruthy();
  expect(serviceOrders).toHaveLength(count);
});

test('a caller who is no customer gets neither a work order nor a quotation', async () => {
  const request = company.tables.serviceRequests.find((one) => !one.customer_id) as Row;
  const sent = bodiesOf('/work-orders');
  open(`/requests/${request.id}`);
  await pressButton('Sifariş-naryad yarat');
  await screen.findByText(/Əvvəlcə ona müştəri əlavə edin/);
  expect(screen.queryByText('Qiymət təklifi hazırla')).toBeNull();
  expect(sent).toEqual([]);
});

test('a quotation is for the customer of its request, whatever the link says', async () => {
  const { serviceRequests, serviceQuotes, customers } = company.tables;
  const [request] = serviceRequests;
  open(`/quotations/new?request=${request.id}&customer=${customers[0].id}&customer_name=Another`);
  await screen.findByText(request.customer_name);
  await type('Qiymət', '45');
  await type('Miqdar', '0');
  await pressButton('Təklifi yarat');
  await screen.findByText(/Cəmi yoxlayıb yenidən basın/);
  await pressButton('Təklifi yarat');
  await screen.findByText('Qaralama');
  expect(serviceQuotes[0]).toMatchObject({ customer_id: request.customer_id, request_id: request.id, total: '45.00' });
});

test('without a request a quotation begins with what the link says', async () => {
  const { serviceQuotes, customers } = company.tables;
  open(`/quotations/new?customer=${customers[0].id}&customer_name=Another&description=Vitrin`);
  await screen.findByText('Another');
  await type('Qiymət', '45');
  await pressButton('Təklifi yarat');
  await screen.findByText('Qaralama');
  expect(serviceQuotes[0]).toMatchObject({ customer_id: customers[0].id, lines: [{ description: 'Vitrin' }] });
});

test('a quotation is approved as it was read, and becomes a work order', async () => {
  const { serviceQuotes } = company.tables;
  const quote = serviceQuotes.find(({ status }) => status === 'sent') as Row;
  open(`/quotations/${quote.id}`);
  await screen.findByText('Göndərilib');
  expect(screen.queryByRole('button', { name: 'Göndər' })).toBeNull();
  quote.total = '999.00';
  await pressButton('Təsdiqlə');
  await screen.findByText(/Bu arada dəyişib/);
  expect(quote.status).toBe('sent');
  await pressButton('Təsdiqlə');
  await pressButton('Sifariş-naryad yarat');
  await screen.findByText('Yoxlama siyahısı');
  expect(quote.status).toBe('converted');
});

test('a changed checklist takes the place of the old one, once, though the deletion fails at first', async () => {
  const { serviceTemplates: templates } = company.tables;
  const [old] = templates;
  const count = templates.length;
  open(`/templates/${old.id}`);
  await pressButton('Yuxarı', 1);
  await type('Adı', 'Soyuducu');
  company.faults.next({ kind: 'status', match: 'DELETE /service/task-templates' });
  await pressButton('Yadda saxla');
  await screen.findByText(/köhnəsi hələ qalır/);
  expect(templates).toHaveLength(count + 1);
  expect(screen.getByLabelText('Adı')).toBeDisabled();
  await pressButton('Yadda saxla');
  await waitFor(() => expect(templates).toHaveLength(count));
  expect(templates).not.toContain(old);
  expect(templates.at(-1)).toMatchObject({
    name: 'Soyuducu',
    items: [old.items[1], old.items[0], ...old.items.slice(2)].map(({ title }) => ({ title })),
  });
});

test('what was typed into a checklist that is gone by now becomes a new one', async () => {
  const { serviceTemplates: templates } = company.tables;
  open(`/templates/${templates[0].id}`);
  await type('Adı', 'Mənim siyahım');
  templates.shift();
  await pressButton('Yadda saxla');
  await screen.findByText(/kimsə dəyişib və ya silib/);
  await pressButton('Yadda saxla');
  await waitFor(() => expect(templates.at(-1)?.name).toBe('Mənim siyahım'));
});

test('the settings keep what the form does not show; the kind of service is switched on its own', async () => {
  const [settings] = company.tables.serviceSettings;
  Object.assign(settings, { reminder_days: 3 });
  const sent = bodiesOf('/service/settings');
  open('/settings');
  await type('Materialların qiymətinə əlavə, %', '1000,01');
  await press('Avtoservis');
  await waitFor(() => expect(sent).toEqual([{ profile: 'avto' }]));
  await pressButton('Yadda saxla');
  await screen.findByText(/1000%-dən çox/);
  await type('Materialların qiymətinə əlavə, %', '1000');
  await type('Müştəri üçün bir saatın qiyməti', '1,5');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(sent).toHaveLength(2));
  expect(sent[1]).toMatchObject({
    ...{ reminder_days: 3, default_billing_rate: '1.5', default_material_markup_pct: '1000' },
    default_source_location_id: settings.default_source_location_id,
  });
  expect(sent[1]).not.toHaveProperty('profile');
});
