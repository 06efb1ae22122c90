import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { Text } from 'react-native';
import AvtoLayout from '@/app/(app)/avto/_layout';
import AddCost from '@/app/(app)/avto/car/cost';
import EditCar from '@/app/(app)/avto/car/edit';
import NewCar from '@/app/(app)/avto/car/new';
import ImportBoard from '@/app/(app)/avto/import';
import AvtoHome from '@/app/(app)/avto/index';
import Shipment from '@/app/(app)/avto/shipment/[id]';
import NewShipment from '@/app/(app)/avto/shipment/new';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'avto/_layout': AvtoLayout,
    'avto/index': AvtoHome,
    'avto/import': ImportBoard,
    'avto/car/new': NewCar,
    'avto/car/edit': EditCar,
    'avto/car/cost': AddCost,
    'avto/car/[id]': () => <Text>card</Text>,
    'avto/shipment/new': NewShipment,
    'avto/shipment/[id]': Shipment,
    'avto/sales/index': () => <Text>sales</Text>,
  },
  '/avto',
);
const carIn = ({ tables }: Company, stage: string): Row => tables.avtoCars.find((car) => car.stage === stage)!;
const saveIsOff = (name = 'Yadda saxla') =>
  screen.getAllByRole('button', { name }).at(-1)?.props.accessibilityState.disabled;

test('a VIN that is corrected while the old one is looked up stays corrected, and becomes a car', async () => {
  const company = await startAs('car-owner');
  const { fetch } = company;
  let answer: (() => void) | null = null;
  company.fetch = async (request) => {
    if (request.url.includes('/avto/vin/KP4W')) await new Promise<void>((resolve) => (answer = resolve));
    return fetch(request);
  };
  const view = open('/car/new');
  await type(/^VIN ·/, 'kp4w 7000012345678');
  await pressButton('VIN üzrə doldur');
  await type(/^VIN ·/, 'TF5S7000012345678');
  await waitFor(() => expect(answer).not.toBeNull());
  await act(async () => answer?.());
  company.fetch = fetch;
  await pressButton('VIN üzrə doldur');
  await screen.findByDisplayValue('Tufan');
  expect(screen.getByDisplayValue('TF5S7000012345678')).toBeTruthy();
  await type('Satış qiyməti', '23.500');
  await pressButton('Yadda saxla');
  expect(company.tables.avtoCars[0].vin).not.toBe('TF5S7000012345678');
  await type('Satış qiyməti', '23500');
  await pressButton('Yadda saxla');
  await screen.findByText('card');
  expect(company.tables.avtoCars[0]).toMatchObject({ vin: 'TF5S7000012345678', list_price: '23500' });
  expect(view.getPathname()).toBe(`/avto/car/${company.tables.avtoCars[0].id}`);
});

test('a rate typed for one currency does not count for another', async () => {
  await startAs('car-owner');
  open('/car/new');
  await type('1 USD neçə manatdır', '1,7');
  await press('KRW');
  expect((await screen.findByLabelText('1 KRW neçə manatdır')).props.value).toBe('');
});

test('a price that the owner has raised meanwhile is not put back by who adds the plate', async () => {
  const company = await startAs('car-clerk');
  const car = carIn(company, 'for_sale');
  open(`/car/edit?id=${car.id}`);
  await screen.findByDisplayValue(car.make);
  await type('Qeydiyyat nişanı', '10-AA-001');
  car.min_price = '31234.00';
  await pressButton('Yadda saxla');
  await screen.findByDisplayValue('31234');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(car.plate).toBe('10-AA-001'));
  expect(Number(car.min_price)).toBe(31_234);
});

test('a receipt is uploaded once, though the cost is refused at first', async () => {
  const company = await startAs('car-owner');
  const car = carIn(company, 'prep');
  const before = [car.files.length, car.costs.length];
  phone.picture = { uri: 'file:///receipt.jpg', width: 800, height: 600 };
  open(`/car/cost?id=${car.id}`);
  await press('Daşıma');
  await type('Məbləğ', '0');
  expect(saveIsOff('Xərc əlavə et')).toBe(true);
  await type('Məbləğ', '150,50');
  await pressButton('Sənədin şəklini çək');
  await screen.findByRole('button', { name: 'Sil' });
  company.faults.next({
    kind: 'status',
    status: 422,
    code: 'amount_bad',
    match: `POST /avto/vehicles/${car.id}/costs`,
  });
  await pressButton('Xərc əlavə et');
  await screen.findByText('Məbləğ sıfırdan böyük olmalıdır');
  await pressButton('Xərc əlavə et');
  await waitFor(() => expect(car.costs).toHaveLength(before[1] + 1));
  expect(car.files).toHaveLength(before[0] + 1);
  expect(car.costs.at(-1)).toMatchObject({ cost_type: 'freight', amount: '150.50', paid_account: null });
});

test('a shipment waits for the cars that it can carry, and sends them in the order ticked', async () => {
  const company = await startAs('car-clerk');
  const { avtoCars, avtoShipments } = company.tables;
  const [a, b] = avtoCars.filter((car) => car.stage === 'purchased' && !car.shipment_id);
  Object.assign(a, { model: 'A' });
  Object.assign(b, { model: 'B' });
  company.faults.next({ kind: 'status', status: 500, match: 'GET /avto/vehicles' });
  open('/shipment/new');
  await type(/^Konteyner/, ' tq-77 ');
  await screen.findByRole('button', { name: 'Yenidən cəhd et' });
  expect(saveIsOff()).toBe(true);
  await pressButton('Yenidən cəhd et');
  const [first, second] = [a, b].map((car) => `${car.make} ${car.model} ${car.year}`);
  for (const name of [first, second, first, first]) await press(name);
  const sent: unknown[] = [];
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method === 'POST') sent.push(await request.clone().json());
    return fetch(request);
  };
  await type('ETA', '31.04.2027');
  await pressButton('Yadda saxla');
  expect(sent).toEqual([]);
  await type('ETA', '30.04.2027');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(avtoShipments[0].ref).toBe('tq-77'));
  expect(sent).toEqual([expect.objectContaining({ eta: '2027-04-30', vehicle_ids: [b.id, a.id] })]);
});

test('a car that a colleague has put on another shipment stays there', async () => {
  const { avtoCars, avtoShipments } = (await startAs('car-clerk')).tables;
  const [car, other] = avtoCars.filter((one) => one.stage === 'purchased' && !one.shipment_id);
  Object.assign(car, { model: 'A' });
  Object.assign(other, { model: 'B' });
  open('/shipment/new');
  await type(/^Konteyner/, 'TQ-78');
  await press(`${car.make} A ${car.year}`);
  await press(`${other.make} B ${other.year}`);
  const [theirs] = avtoShipments;
  car.shipment_id = theirs.id;
  await pressButton('Yadda saxla');
  await screen.findByText(/^Bu arada dəyişib/);
  expect([avtoShipments[0], car.shipment_id]).toEqual([theirs, theirs.id]);
  await waitFor(() => expect(screen.getAllByRole('checkbox', { checked: true })).toHaveLength(1));
  await pressButton('Yadda saxla');
  await waitFor(() => expect(avtoShipments[0].ref).toBe('TQ-78'));
  expect([car.shipment_id, other.shipment_id]).toEqual([theirs.id, avtoShipments[0].id]);
});

test('the day of arrival is changed and taken away; only who sees costs splits them', async () => {
  const company = await startAs('car-clerk');
  const [shipment] = company.tables.avtoShipments;
  shipment.eta = '2027-01-09';
  open(`/shipment/${shipment.id}`);
  await press('09.01.2027');
  await type('ETA', '31.04.2027');
  await pressButton('Yadda saxla');
  expect(shipment.eta).toBe('2027-01-09');
  await type('ETA', '');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(shipment.eta).toBeNull());
  expect(await screen.findByRole('button', { name: 'Hamısını keçir' })).toBeTruthy();
  expect(screen.queryByRole('button', { name: 'Xərci bölüşdür' })).toBeNull();
});

test('nothing is called fine while a count is missing', async () => {
  const company = await startAs('car-owner');
  const { tables } = company;
  tables.avtoApprovals.length = 0;
  for (const car of tables.avtoCars) Object.assign(car, { stage: 'sold' });
  const view = open('/');
  expect(await screen.findByText('Təcili iş yoxdur')).toBeTruthy();
  view.unmount();
  company.faults.next({ kind: 'status', status: 500, match: 'GET /avto/approvals' });
  open('/');
  await screen.findByText('Avto ayarları');
  await act(async () => jest.advanceTimersByTime(100));
  expect(screen.queryByText('Təcili iş yoxdur')).toBeNull();
});

test('a seller goes on to the sales; a partner sees what waits for his decision', async () => {
  await startAs('car-seller');
  const view = open('/');
  await screen.findByText('sales');
  view.unmount();
  const { tables } = await startAs('car-approver');
  open('/');
  const waiting = tables.avtoApprovals.filter((one) => one.status === 'pending').length;
  expect(await screen.findByText(`${waiting} təsdiq gözləyir`)).toBeTruthy();
  const tiles = screen.getAllByRole('button').map((one) => one.props.accessibilityLabel);
  expect(tiles.filter((name) => name && name !== 'Geri')).toEqual(
    expect.arrayContaining(['Avtolar', 'İdxal', 'Təsdiq']),
  );
  expect(tiles).not.toContain('Avto ayarları');
});

test('what was typed of a cost is there again after the system has ended the app under the camera', async () => {
  const company = await startAs('car-owner');
  const route = `/car/cost?id=${carIn(company, 'prep').id}`;
  const view = open(route);
  await press('Gömrük');
  await type('Məbləğ', '720');
  phone.picture = new Promise(() => {}) as never; // the camera stays open
  await pressButton('Sənədin şəklini çək');
  await waitFor(() => expect(phone.store).toHaveProperty('pending_photo_purpose'));
  view.unmount();
  open(route);
  expect(await screen.findByDisplayValue('720')).toBeTruthy();
  expect(screen.getByRole('radio', { name: 'Gömrük', checked: true })).toBeTruthy();
});
