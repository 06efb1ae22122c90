import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import AvtoLayout from '@/app/(app)/avto/_layout';
import DealCard from '@/app/(app)/avto/sales/deal/[id]';
import NewDeal from '@/app/(app)/avto/sales/deal/new';
import DealPrint from '@/app/(app)/avto/sales/deal/print';
import TestDriveCard from '@/app/(app)/avto/sales/drive/[id]';
import NewTestDrive from '@/app/(app)/avto/sales/drive/new';
import SalesDrives from '@/app/(app)/avto/sales/drives';
import SalesLeads from '@/app/(app)/avto/sales/index';
import LeadCard from '@/app/(app)/avto/sales/lead/[id]';
import NewLead from '@/app/(app)/avto/sales/lead/new';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'avto/_layout': AvtoLayout,
    'avto/sales/index': SalesLeads,
    'avto/sales/drives': SalesDrives,
    'avto/sales/lead/new': NewLead,
    'avto/sales/lead/[id]': LeadCard,
    'avto/sales/drive/new': NewTestDrive,
    'avto/sales/drive/[id]': TestDriveCard,
    'avto/sales/deal/new': NewDeal,
    'avto/sales/deal/[id]': DealCard,
    'avto/sales/deal/print': DealPrint,
  },
  '/avto/sales',
);
const button = (name: string | RegExp) => screen.findByRole('button', { name });
const leadOf = ({ tables }: Company, stage: string): Row => tables.avtoLeads.find((lead) => lead.stage === stage)!;
const dealOf = ({ tables }: Company, status: string): Row => tables.avtoDeals.find((deal) => deal.status === status)!;
const carOf = ({ tables }: Company, id: string): Row => tables.avtoCars.find((car) => car.id === id)!;

test('each call from the list opens the dialler and stands in the history, also after a lost answer', async () => {
  const company = await startAs('car-seller');
  const lead = leadOf(company, 'new');
  company.tables.avtoLeads = [lead];
  open('');
  await pressButton('Zəng');
  expect(phone.links).toEqual([`tel:${lead.customer.phone.replace(/ /g, '')}`]);
  await waitFor(() => expect(lead.events[0]).toMatchObject({ kind: 'call', message: 'Zəng' }));
  expect(await screen.findByText('Əlaqə saxlanılıb')).toBeTruthy(); // the list has come again
  const before = lead.events.length;
  company.faults.next({ kind: 'drop', match: 'POST /avto/leads' });
  await pressButton('Zəng');
  await pressButton('Zəng');
  await waitFor(() => expect(lead.events).toHaveLength(before + 2));
});

test('a new lead of a known customer is told, and its card takes the place of the form', async () => {
  const company = await startAs('car-seller');
  const { customer } = leadOf(company, 'offer');
  open('/lead/new');
  expect(await button('Yeni lid')).toBeDisabled();
  await type('Telefon', ` ${customer.phone}`);
  await type('Və ya nə axtarır', 'Dizel');
  await pressButton('Yeni lid');
  expect(await screen.findByText('Nə danışıldı')).toBeTruthy();
  expect(phone.alerts.at(-1)?.title).toMatch(/^Bu nömrə ilə müştəri artıq var/);
  expect(company.tables.avtoLeads[0]).toMatchObject({ wish: 'Dizel', customer: { phone: customer.phone } });
});

test('a lead gets its next step, is lost with a reason, and is opened again', async () => {
  const company = await startAs('car-seller');
  const lead = leadOf(company, 'contact');
  const before = lead.next_action_at;
  open(`/lead/${lead.id}`);
  await press('Dəyiş');
  await type('Növbəti addım', ' Şəkil göndərmək ');
  await pressButton('Yadda saxla');
  await screen.findByText(/^Şəkil göndərmək/);
  expect(lead).toMatchObject({ next_action: 'Şəkil göndərmək', next_action_at: before });

  await press('Lid itirilib');
  expect((await screen.findAllByRole('button', { name: 'Lid itirilib' })).at(-1)).toBeDisabled();
  await press('Başqa yerdən alıb');
  company.faults.next({ kind: 'drop', match: `POST /avto/leads/${lead.id}/stage` });
  await pressButton('Lid itirilib');
  expect(await screen.findByText('İtirilib: Başqa yerdən alıb')).toBeTruthy();
  await pressButton('Yenidən aç');
  expect(await screen.findByText('Nə danışıldı')).toBeTruthy();
  expect(lead).toMatchObject({ stage: 'contact', lost_reason: null });
});

test('a drive is booked for a lead without asking who it is', async () => {
  const company = await startAs('car-seller');
  const lead = leadOf(company, 'contact');
  open(`/drive/new?lead=${lead.id}&vehicle=${lead.vehicle_id}`);
  expect(await button('Test-drayv yaz')).toBeDisabled();
  expect(screen.queryByLabelText('Telefon')).toBeNull();
  await press('Sabah');
  await press('19:00');
  await press('90');
  await pressButton('Test-drayv yaz');
  await screen.findByText('Sürücülük vəsiqəsi');
  const [drive] = company.tables.avtoDrives;
  expect(drive).toMatchObject({ lead_id: lead.id, vehicle_id: lead.vehicle_id, customer: lead.customer });
  expect(Date.parse(drive.ends_at) - Date.parse(drive.starts_at)).toBe(90 * 60_000);
});

test('a licence photographed in a dead spot is kept, and sent though the drive doesn’t load; then it starts and ends', async () => {
  const company = await startAs('car-seller');
  const drive = company.tables.avtoDrives.find((one) => one.status === 'booked' && !one.licence_file_id)!;
  phone.picture = { uri: 'file:///licence.jpg', width: 800, height: 600 };
  const view = open(`/drive/${drive.id}`);
  expect(await button('Test-drayva başla')).toBeDisabled();
  company.faults.next({ kind: 'dead', match: 'POST /avto', times: 2 });
  await pressButton('Vəsiqəni çək');
  await screen.findByRole('button', { name: 'Yenidən göndər' });
  company.faults.clear();
  view.unmount();
  company.faults.next({ kind: 'status', status: 500, match: 'GET /avto/test-drives' });
  open(`/drive/${drive.id}`);
  await screen.findByRole('button', { name: 'Yenidən cəhd et' });
  await pressButton('Yenidən göndər');
  await screen.findByText('✓ Şəkil çəkilib');

  await type('Çıxışda yürüş, km', '48.210');
  await press('50%');
  await pressButton('Test-drayva başla');
  await type('Qayıdanda yürüş, km', '48226');
  await pressButton('Test-drayvı bitir');
  expect(await screen.findByText('Yürüş: 48.210 km → 48.226 km')).toBeTruthy();
  expect(drive).toMatchObject({ status: 'done', start_km: 48_210, fuel_pct: 50, end_km: 48_226 });
});

test('the customer signs, and the signature is the drive’s', async () => {
  const company = await startAs('car-seller');
  const drive = company.tables.avtoDrives.find((one) => one.status === 'started')!;
  open(`/drive/${drive.id}`);
  const save = await button('İmzanı saxla');
  expect(save).toBeDisabled();
  const paper = screen.getByTestId('drawing').parent?.parent as never;
  const at = { nativeEvent: { locationX: 5, locationY: 6 } };
  fireEvent(paper, 'responderGrant', at);
  fireEvent(paper, 'responderRelease', at);
  await pressButton('Test-drayvı bitir'); // it would end without the signature
  await screen.findByText(/^Müştərinin imzası hələ saxlanmayıb/);
  expect(drive.status).toBe('started');
  await pressButton('İmzanı saxla');
  expect(await screen.findByText('✓ İmzalanıb')).toBeTruthy();
  expect(carOf(company, drive.vehicle_id).files.at(-1).id).toBe(drive.signature_file_id);
});

test('a price below the lowest waits for the owner, who refuses only with a reason', async () => {
  const company = await startAs('car-owner');
  const car = company.tables.avtoCars.find((one) => one.stage === 'for_sale' && one.min_price)!;
  open(`/deal/new?vehicle=${car.id}`);
  await screen.findByText(/^Ən aşağı qiymət/);
  await type('Telefon', '050 123 45 67');
  await type(/^Satış qiyməti/, String(Number(car.min_price) - 100));
  expect(await button('Satış aç')).toBeDisabled();
  await type('Sahib üçün izah', 'Nağd ödəyir');
  await pressButton('Satış aç');
  await screen.findByText('Qiymət ən aşağıdan azdır — sahibin qərarı gözlənilir');
  expect(company.tables.avtoApprovals[0]).toMatchObject({ status: 'pending', request_note: 'Nağd ödəyir' });
  await type('Beh, AZN', '500');
  expect(await button('Behi götür')).toBeDisabled();
  expect(await button('Rədd et')).toBeDisabled();
  await type('Rədd səbəbi', 'Azdır');
  await pressButton('Rədd et');
  expect(await screen.findByText('Sahib qiyməti rədd edib: Azdır')).toBeTruthy();
  expect(await button('Behi götür')).toBeDisabled();
});

test('a sale is paid and handed over; a payment whose answer is lost is taken once', async () => {
  const company = await startAs('car-seller');
  const deal = dealOf(company, 'draft');
  open(`/deal/${deal.id}`);
  await type('Beh, AZN', '500');
  await pressButton('Behi götür');
  await waitFor(() => expect(deal.status).toBe('deposit'));
  await press('Kart');
  await press(/^Qalığı yaz/);
  company.faults.next({ kind: 'drop', match: `POST /avto/deals/${deal.id}/payments` });
  await pressButton('Ödəniş əlavə et');
  await screen.findByText(/^0,00/);
  expect(screen.queryByText('Ödəniş əlavə et')).toBeNull(); // nothing is left to pay
  expect(deal.payments).toHaveLength(2);
  await pressButton('Avtomobili təhvil ver');
  expect(await screen.findByText(/^✓ Təhvil verilib/)).toBeTruthy();
  expect(carOf(company, deal.vehicle_id).stage).toBe('sold');
  expect(screen.queryByText('Satışı ləğv et')).toBeNull();
});

test('a car is not handed over while an extra is typed that the sale does not have yet', async () => {
  const company = await startAs('car-seller');
  const deal = dealOf(company, 'deposit');
  open(`/deal/${deal.id}`);
  await type('Əlavələr', 'Qış təkərləri');
  await press('Kart');
  await press(/^Qalığı yaz/);
  await pressButton('Ödəniş əlavə et');
  await screen.findByText(/^0,00/);
  await pressButton('Avtomobili təhvil ver');
  await screen.findByText(/^“Əlavələr”: orada yazdığınız/);
  expect(deal.status).not.toBe('delivered');
  await type('Əlavələr', '');
  await pressButton('Avtomobili təhvil ver');
  await waitFor(() => expect(deal.status).toBe('delivered'));
});

test('what a colleague has done to the sale shows before money is taken', async () => {
  const company = await startAs('car-seller');
  const deal = dealOf(company, 'deposit');
  open(`/deal/${deal.id}`);
  await press('Kart');
  await press(/^Qalığı yaz/);
  const count = deal.payments.length;
  deal.extras.push({ id: 'extra', name: 'Ayaqaltı', qty: '2', price: '40.00' });
  await pressButton('Ödəniş əlavə et');
  expect(await screen.findByText('Ayaqaltı × 2')).toBeTruthy();
  expect(deal.payments).toHaveLength(count);
});

test('a sale is not cancelled while money has come in that the user has not seen', async () => {
  const company = await startAs('car-seller');
  const deal = company.tables.avtoDeals.find(
    ({ status, payments }) => status === 'deposit' && payments.some((one: Row) => one.status === 'planned'),
  )!;
  open(`/deal/${deal.id}`);
  await press('Satışı ləğv et');
  await type('Ləğv səbəbi', 'Fikrini dəyişdi');
  const credit = deal.payments.find((one: Row) => one.status === 'planned');
  Object.assign(credit, { status: 'received', received_at: new Date().toISOString() });
  await pressButton('Satışı ləğv et');
  await screen.findByText(/dəyişib/);
  expect([deal.status, credit.status]).toEqual(['deposit', 'received']);
});

test('a car whose price has changed under the form is not sold before the new one shows', async () => {
  const company = await startAs('car-seller');
  const car = company.tables.avtoCars.find((one) => one.stage === 'for_sale' && one.min_price)!;
  const count = company.tables.avtoDeals.length;
  open(`/deal/new?vehicle=${car.id}`);
  await screen.findByText(/^Ən aşağı qiymət/);
  await type('Telefon', '050 123 45 67');
  car.list_price = '98765.00';
  await pressButton('Satış aç');
  expect(await screen.findByLabelText(/98 765,00/)).toBeTruthy();
  expect(company.tables.avtoDeals).toHaveLength(count);
  await pressButton('Satış aç');
  await screen.findByText('Ödəniş');
  expect(company.tables.avtoDeals[0]).toMatchObject({ vehicle_id: car.id, price: '98765.00' });
});

test('a sale whose answer was lost is found, though the prices have changed since', async () => {
  const company = await startAs('car-seller');
  const car = company.tables.avtoCars.find((one) => one.stage === 'for_sale' && one.min_price)!;
  const { list_price: price } = car;
  open(`/deal/new?vehicle=${car.id}`);
  await screen.findByText(/^Ən aşağı qiymət/);
  await type('Telefon', '050 123 45 67');
  losesAnswer(company, '/avto/deals', 'GET /avto/deals');
  await pressButton('Satış aç');
  await screen.findByText(/Yenidən basın/);
  company.faults.clear();
  car.list_price = '98765.00';
  await pressButton('Satış aç');
  await screen.findByText('Ödəniş');
  expect(company.tables.avtoDeals.filter((deal) => deal.vehicle_id === car.id)).toMatchObject([{ price }]);
});

test('a cancelled sale keeps the deposit only if that is ticked', async () => {
  const company = await startAs('car-seller');
  const deal = dealOf(company, 'deposit');
  open(`/deal/${deal.id}`);
  await press('Satışı ləğv et');
  await type('Ləğv səbəbi', ' Fikrini dəyişdi ');
  await press('Beh bizdə qalır');
  await pressButton('Satışı ləğv et');
  expect(await screen.findByText('Ləğv edilib: Fikrini dəyişdi · beh saxlanılıb')).toBeTruthy();
  expect(deal.payments.find((one: Row) => one.kind === 'deposit').status).toBe('received');
});

test('a paper is shared as a page under the number of its sale', async () => {
  const company = await startAs('car-seller');
  const deal = dealOf(company, 'delivered');
  deal.doc_no = 'AS/7';
  open(`/deal/print?id=${deal.id}&doc=handover_act`);
  await screen.findByText('TƏHVİL-TƏSLİM AKTI');
  await press('Paylaş');
  await waitFor(() => expect(phone.shared).toHaveLength(1));
  expect(phone.shared[0]).toMatchObject({ mimeType: 'text/html' });
  expect(phone.shared[0].uri).toMatch(/handover_act-AS-7\.html$/);
});
