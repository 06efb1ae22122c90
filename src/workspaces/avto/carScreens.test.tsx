import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import AvtoLayout from '@/app/(app)/avto/_layout';
import CarCard from '@/app/(app)/avto/car/[id]';
import NewCar from '@/app/(app)/avto/car/new';
import ChangeStage from '@/app/(app)/avto/car/stage';
import StockBoard from '@/app/(app)/avto/cars';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'avto/_layout': AvtoLayout,
    'avto/cars': StockBoard,
    'avto/car/new': NewCar,
    'avto/car/[id]': CarCard,
    'avto/car/stage': ChangeStage,
  },
  '/avto',
);
const carIn = ({ tables }: Company, stage: string): Row => tables.avtoCars.find((car) => car.stage === stage)!;

test('a new car whose price is corrected after a lost answer is there at the old one, and its card opens', async () => {
  const company = await startAs('car-owner');
  open('/car/new');
  await type(/^VIN ·/, 'TRZA4C2E799999999');
  await type('Marka', 'Tufan');
  await type('Model', 'T9');
  await type(/^Alış qiyməti/, '10000');
  losesAnswer(company, '/avto/vehicles', 'GET /avto');
  await pressButton('Yadda saxla');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await type(/^Alış qiyməti/, '12000');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/Tufan T9/));
  await act(async () => pressAlert('Aç'));
  expect(await screen.findAllByText(/10.000,00/)).toBeTruthy();
});

test('a photo taken without a network waits on the card until it is sent', async () => {
  const company = await startAs('car-owner');
  const car = carIn(company, 'customs');
  Object.assign(car, { papers: {}, files: [] });
  phone.picture = { uri: 'file:///paper.jpg', width: 800, height: 600 };
  open(`/car/${car.id}`);
  await screen.findByText('Şəkil yoxdur');
  company.faults.next({ kind: 'dead', match: 'POST /avto', times: 2 });
  await pressButton(/Gömrük bəyannaməsi$/);
  const again = await screen.findByRole('button', { name: 'Yenidən göndər' });
  expect(car.files).toEqual([]);
  expect(again).toBeTruthy();
  company.faults.clear();
  await pressButton('Yenidən göndər');
  await waitFor(() => expect(car.papers).toHaveProperty('customs_declaration'));
  expect(car.files).toHaveLength(1);
});

test('a photo whose answer was lost waits no longer once the card shows that it has arrived', async () => {
  const company = await startAs('car-owner');
  const car = carIn(company, 'customs');
  Object.assign(car, { files: [] });
  phone.picture = { uri: 'file:///car.jpg', width: 800, height: 600 };
  open(`/car/${car.id}`);
  await screen.findByText('Şəkil yoxdur');
  losesAnswer(company, `/avto/vehicles/${car.id}/files`, 'GET /avto/vehicles');
  await pressButton('Şəkil çək');
  await screen.findByRole('button', { name: 'Yenidən göndər' });
  company.faults.clear();
  await pressButton('Yenidən göndər');
  await waitFor(() => expect(screen.queryAllByRole('button', { name: 'Yenidən göndər' })).toEqual([]));
  expect(car.files).toHaveLength(1);
});

test('who may not see costs gets neither them nor the result of the years, and who may not manage no buttons', async () => {
  const company = await startAs('car-clerk');
  const car = carIn(company, 'for_sale');
  const view = open(`/car/${car.id}`);
  await screen.findByRole('button', { name: 'Mərhələni dəyiş' });
  expect(screen.queryByText('Xərclər')).toBeNull();
  view.unmount();
  await startAs('car-seller');
  open(`/car/${car.id}`);
  await screen.findByText('Qiymətlər');
  expect(screen.queryByRole('button', { name: 'Mərhələni dəyiş' })).toBeNull();
  expect(screen.queryByRole('button', { name: 'Şəkil çək' })).toBeNull();
});

test('a refused move keeps the choice and the note; one that a colleague has made first is no longer sent', async () => {
  const company = await startAs('car-clerk');
  const car = carIn(company, 'prep');
  Object.assign(car, { papers: {}, list_price: null });
  open(`/car/stage?id=${car.id}`);
  await press('Satışda');
  await type('Qeyd', ' Hazırdır ');
  await pressButton('Keçir: Satışda');
  expect(await screen.findByText(/^Avto satışa hazır deyil: çatmır: /)).toBeTruthy();
  expect(screen.getByDisplayValue(' Hazırdır ')).toBeTruthy();
  car.stage = 'reserved';
  await pressButton('Keçir: Satışda');
  expect(await screen.findByText(/^Bu mərhələdən əl ilə/)).toBeTruthy();
  expect(car.stage).toBe('reserved');
});

test('all cars of a shipment are moved at once, and their number is told', async () => {
  const company = await startAs('car-clerk');
  const [shipment] = company.tables.avtoShipments;
  const cars = company.tables.avtoCars.filter((car) => car.shipment_id === shipment.id);
  open(`/car/stage?shipment=${shipment.id}&ref=TQ`);
  await press('Gömrükdə');
  await pressButton('Hamısını keçir');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe(`Keçirilən avtomobillər: ${cars.length}`));
  expect(cars.every((car) => car.stage === 'customs')).toBe(true);
});

test('the board opens with the cars that have stood for long, and searches with the chip that is on', async () => {
  const company = await startAs('car-owner');
  const [old, fresh] = company.tables.avtoCars.filter((car) => car.stage === 'for_sale');
  for (const car of company.tables.avtoCars) car.purchase_date = day(-5);
  Object.assign(old, { purchase_date: day(-120), model: 'Köhnə' });
  fresh.model = 'Təzə';
  const asked: string[] = [];
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.url.includes('/vehicles?')) asked.push(decodeURIComponent(request.url.split('?')[1]));
    return fetch(request);
  };
  open('/cars?filter=stock&min_days=90');
  expect(await screen.findByText(`${old.make} ${old.model} ${old.year}`)).toBeTruthy();
  expect(screen.queryByText(`${fresh.make} ${fresh.model} ${fresh.year}`)).toBeNull();
  expect(screen.getByText('90+ gün stokda olanlar')).toBeTruthy();
  await type('VIN, marka, nömrə', 'kö');
  await type('VIN, marka, nömrə', 'köhnə');
  await act(async () => jest.advanceTimersByTime(400));
  await waitFor(() => expect(asked).toHaveLength(2));
  expect(asked).toEqual([
    'stage=prep&stage=for_sale&stage=reserved',
    'q=köhnə&stage=prep&stage=for_sale&stage=reserved',
  ]);
});
