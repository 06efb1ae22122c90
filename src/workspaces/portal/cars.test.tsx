import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAsCustomer, startCompany } from 'demo/testing';
import { appOf, press, pressButton, type } from 'demo/user';
import PortalCarScreen from '@/app/portal/cars/[id]';
import PortalBook from '@/app/portal/cars/book';
import PortalCars from '@/app/portal/cars/index';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { bookingToken } from './cars';

beforeAll(() => initI18n());

let company: Company;
const visits = () => company.tables.avtoBookings.filter(({ source }: Row) => source === 'online');
beforeEach(async () => {
  newPhone();
  company = startCompany();
  company.tables.avtoBookings = [];
  await signInAsCustomer('customer-editor');
});

const open = appOf(
  { 'portal/cars/index': PortalCars, 'portal/cars/[id]': PortalCarScreen, 'portal/cars/book': PortalBook },
  '/portal/cars',
);
const BOOK = '/book?path=/avto-book/xezer-servis';

test.each([
  ['/avto-book/abc/', 'abc'],
  ['https://erp.example/avto-book/abc', 'abc'],
  ['', ''],
])('%p names the workshop %p', (link, token) => expect(bookingToken(link)).toBe(token));

test('a car shows what was done and what it cost, without what was declined', async () => {
  const order: Row = company.tables.workOrders.find(({ wo_no }) => wo_no === 'NR-2404')!;
  order.jobs[1].approval = 'declined';
  open('');
  await press('Tufan T7 Cross 2021');
  await screen.findByText('204,00 ₼');
  expect(screen.queryByText(order.jobs[1].name)).toBeNull();
  await press('Smetaya bax →');
  expect(phone.links).toEqual([expect.stringMatching(/^https?:\/\/[^/]+\/estimate\/1$/)]);
});

describe('a visit', () => {
  test('whose time was taken meanwhile is booked for another one', async () => {
    open(`${BOOK}&plate=10-AB-417`);
    await press('Təkər açılışı');
    await press('10:00');
    company.faults.next({ kind: 'status', match: 'POST /avto-book', status: 409, code: 'slot_taken' });
    await pressButton('Yazıl');
    await screen.findByText('Bu vaxt artıq tutulub. Başqasını seçin.');
    await press('11:00');
    await type('Qeyd', '  ');
    await pressButton('Yazıl');
    await screen.findByText(/^Yazıldınız: .* 11:00$/);
    expect(visits()).toEqual([expect.objectContaining({ plate: '10-AB-417', service_text: 'Təkər açılışı' })]);
  });

  test('whose answer was lost is booked once, for his own car though he writes its plate otherwise', async () => {
    open(BOOK);
    await type('Qeydiyyat nişanı', '10ab 417');
    await press('Təkər açılışı');
    await press('10:00');
    company.faults.next({ kind: 'drop', match: 'POST /avto-book' });
    await pressButton('Yazıl');
    await screen.findByText(/^Yazıldınız: .* 10:00$/);
    expect(visits()).toEqual([expect.objectContaining({ plate: '10-AB-417' })]);
  });

  test('whose time is corrected after a lost answer is named with the time that is booked', async () => {
    open(BOOK);
    await type('Qeydiyyat nişanı', '10-AB-417');
    await press('10:00');
    losesAnswer(company, '/avto-book/xezer-servis', 'GET /portal/avto/cars');
    await pressButton('Yazıl');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await press('11:00');
    await pressButton('Yazıl');
    await screen.findByText(/^Əvvəl göndərdiyiniz.* 10:00/);
    expect(visits()).toHaveLength(1);
  });

  test('of a car that the workshop does not know may be booked when the answer was lost', async () => {
    open(BOOK);
    await type('Qeydiyyat nişanı', '10-XX-001');
    await press('10:00');
    company.faults.next({ kind: 'drop', match: 'POST /avto-book' });
    await pressButton('Yazıl');
    await waitFor(() => expect(visits()).toHaveLength(1));
    await screen.findByText(/ola bilsin|ola bilər/i);
  });
});

test('no answer is neither a closed booking nor a full day', async () => {
  company.faults.next({ kind: 'dead', match: 'GET /avto-book' });
  open(BOOK);
  await pressButton('Yenidən cəhd et');
  await screen.findByText('Xəzər Servis');
  company.faults.next({ kind: 'dead', match: 'GET /avto-book' });
  await press('Kompleks yuma');
  await pressButton('Yenidən cəhd et');
  await screen.findByText('10:00');
  company.tables.bookingSettings[0].enabled = false;
  open(BOOK);
  await screen.findByText('Onlayn yazılış açıq deyil.');
});
