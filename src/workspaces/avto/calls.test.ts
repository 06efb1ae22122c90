import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { colleagueBooks, signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { decideApproval, fetchApprovals } from './approvals';
import { addCost, addShipmentCost, type NewCost } from './costs';
import {
  addDealExtra,
  addDealPayment,
  cancelDeal,
  createDeal,
  deleteDealPayment,
  deliverDeal,
  fetchDeals,
  paymentReceived,
  takeDeposit,
} from './deals';
import { avtoErr } from './errors';
import { createLead, fetchLeads, leadNote, leadStage, type NewLead } from './leads';
import { counterSale } from './parts';
import { addScrapPart, fetchUsedParts, startScrap } from './scraps';
import { createShipment, fetchWholeShipment } from './shipments';
import { createTestDrive, testDriveAction } from './testDrives';
import { createVehicle, fetchVehicles, moveStage, type NewCar, uploadVehicleFile } from './vehicles';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'car-owner');
});
const t = (): Company['tables'] => company.tables;
const carIn = (stage: string, nth = 0) => t().avtoCars.filter((car) => car.stage === stage)[nth];
const dealIn = (status: string, nth = 0) => t().avtoDeals.filter((deal) => deal.status === status)[nth];

const COST: NewCost = {
  ...{ cost_type: 'freight', amount: '100.01', currency: 'AZN', rate: null },
  ...{ payee: 'Kür Trans', description: null, paid_account: 'cash' },
};
const LEAD: NewLead = {
  ...{ name: 'Cavid', phone: '050 111 22 33', source: 'phone', vehicle_id: null, wish: 'Furqon', budget: null },
  ...{ payment_wish: null, trade_in_note: null, next_action: null, next_action_at: null, note: null },
};
const DEAL = { lead_id: null, name: 'Cavid', phone: '050 111 22 33', price: null, trade_in: null } as const;
const PAYMENT = { kind: 'card', amount: '50', provider: null, months: null, received: true } as const;
const PHOTO = { uri: 'file:///cache/photo.jpg', name: 'photo.jpg', type: 'image/jpeg' };
const newCar = () =>
  ({
    vin: 'KP4W7000012345678',
    make: 'Kəpəz',
    model: 'K4',
    origin: 'purchase',
    purchase_price: '8000',
    currency: 'USD',
  }) as NewCar;

// What is sent, and what must have happened exactly once though the answer is lost.
const WRITES: [name: string, work: () => Promise<unknown>, count: () => number, by: number][] = [
  [
    'a scrapping',
    () =>
      startScrap(carIn('for_sale', 40).id, { reason: 'Yanıb', final_km: 9, buy_price: null, buy_paid_account: null }),
    () => t().avtoScraps.length,
    1,
  ],
  [
    'a used part',
    () => addScrapPart(t().avtoScraps[0].vehicle_id, { name: 'Qapı', condition: 'B', price: '90', oem: null }),
    () => t().avtoScraps[0].parts.length,
    1,
  ],
  ['a car', () => createVehicle(newCar()), () => t().avtoCars.length, 1],
  ['a cost', () => addCost(carIn('prep').id, COST), () => carIn('prep').costs.length, 1],
  [
    'a cost of a shipment',
    () => addShipmentCost(t().avtoShipments[0].id, COST),
    () => t().avtoCars.flatMap((car) => car.costs ?? []).length,
    6,
  ],
  ['a photo', () => uploadVehicleFile(carIn('prep').id, PHOTO, 'photo'), () => carIn('prep').files.length, 1],
  [
    'a shipment',
    () =>
      createShipment({
        ...{ ref: 'TQ 1', kind: 'truck', carrier: null, route_from: null, route_to: null, departure_date: null },
        ...{ eta: null, vehicle_ids: [carIn('purchased').id] },
      }),
    () => t().avtoShipments.length,
    1,
  ],
  ['a lead', () => createLead(LEAD), () => t().avtoLeads.length, 1],
  ['a note', () => leadNote(t().avtoLeads[0].id, 'call', 'Zəng'), () => t().avtoLeads[0].events.length, 1],
  [
    'a test drive',
    () =>
      createTestDrive({
        ...{ vehicle_id: carIn('for_sale', 5).id, lead_id: t().avtoLeads[0].id, name: null, phone: null },
        ...{ starts_at: `${day(5)}T08:00:00.000Z`, ends_at: `${day(5)}T08:30:00.000Z` },
      }),
    () => t().avtoDrives.length,
    1,
  ],
  [
    'a deal',
    () =>
      createDeal({
        ...{ ...DEAL, vehicle_id: carIn('for_sale').id },
        ...{ warranty_months: null, warranty_km: null, approval_note: null },
      }),
    () => t().avtoDeals.length,
    1,
  ],
  ['a deposit', () => takeDeposit(dealIn('draft').id, '500', 'cash'), () => t().avtoDeals[0].payments.length, 1],
  ['a payment', () => addDealPayment(dealIn('deposit').id, PAYMENT), () => dealIn('deposit').payments.length, 1],
  ['an extra', () => addDealExtra(dealIn('draft').id, 'Xalça', '80'), () => dealIn('draft').extras.length, 1],
];

test.each(WRITES)('%s whose answer is lost is there once, and the caller gets it', async (_, work, count, by) => {
  const before = count();
  company.faults.next({ kind: 'drop', match: 'POST /avto' });
  expect(await work()).toBeTruthy();
  expect(count()).toBe(before + by);
});

test('a car is saved once although the decoder refuses its VIN, and told as there by who saves it again', async () => {
  const before = t().avtoCars.length;
  company.faults.next({ kind: 'status', status: 422, match: 'GET /avto/vin', times: 3 });
  company.faults.next({ kind: 'drop', match: 'POST /avto' });
  const car = { ...newCar(), origin: 'customer' as const };
  expect(await createVehicle(car)).toMatchObject({ vin: car.vin, stage: 'customer' });
  await expect(createVehicle({ ...car, model: 'K5' })).rejects.toThrow('Bu VIN artıq var');
  expect(t().avtoCars).toHaveLength(before + 1);
});

test('the cost of a shipment whose cars are known is booked once without those of all years', async () => {
  const [{ id }] = t().avtoShipments;
  await fetchWholeShipment(id);
  const { fetch } = company;
  company.fetch = (request) =>
    request.url.includes('include_closed') ? Promise.reject(new Error('no answer')) : fetch(request);
  const costs = () => t().avtoCars.flatMap((car) => car.costs ?? []).length;
  const before = costs();
  company.faults.next({ kind: 'drop', match: 'POST /avto' });
  await addShipmentCost(id, COST);
  expect(costs()).toBe(before + 6);
});

const TRADE_IN = { vin: 'KP4W7000012345679', make: 'Kəpəz', model: 'K4', year: 2015, mileage_km: null, value: '6500' };
test.each<[string, () => Promise<unknown>, object]>([
  ['a cost of a shipment', () => addShipmentCost(t().avtoShipments[0].id, COST), { amount: '60' }],
  [
    'a cost at another rate',
    () => addCost(carIn('prep', 1).id, { ...COST, currency: 'USD', rate: '1.69' }),
    { rate: '1.75' },
  ],
  ['a car without its price', () => createVehicle(newCar()), { purchase_price: null }],
  [
    'a sale without the car taken in',
    () =>
      createDeal({
        ...{ ...DEAL, vehicle_id: carIn('for_sale').id, trade_in: TRADE_IN },
        ...{ warranty_months: null, warranty_km: null, approval_note: null },
      }),
    { trade_in: null },
  ],
  [
    'a credit over other months',
    () => addDealPayment(dealIn('deposit').id, { ...PAYMENT, kind: 'bank_credit', provider: 'Kür Bank', months: 12 }),
    { months: 24 },
  ],
])('%s that a colleague has booked is not taken for what was sent', async (_, work, change) => {
  newPhone();
  colleagueBooks(company, change);
  const sent = work();
  sent.catch(() => {});
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  pressAlert('Xeyr');
  await expect(sent).rejects.toThrow();
});

test.each<[name: string, of: () => Row, part: string, work: (id: string) => Promise<unknown>]>([
  ['a deposit', () => dealIn('draft'), 'payments', (id) => takeDeposit(id, '500', 'cash')],
  ['a payment', () => dealIn('deposit'), 'payments', (id) => addDealPayment(id, PAYMENT)],
  ['an extra', () => dealIn('draft'), 'extras', (id) => addDealExtra(id, 'Xalça', '80')],
  ['a cost', () => carIn('prep'), 'costs', (id) => addCost(id, COST)],
  [
    'a cost of a shipment',
    () => t().avtoCars.find((car) => car.shipment_id === t().avtoShipments[1].id) as Row,
    'costs',
    () => addShipmentCost(t().avtoShipments[1].id, COST),
  ],
])("%s that never arrived is not mistaken for a colleague's equal one", async (_, of, part, work) => {
  newPhone();
  const record = of();
  const before = record[part].length;
  company.faults.next({ kind: 'dead', match: 'POST /avto' });
  await expect(work(record.id)).rejects.toThrow();
  await signInAs(company, 'owner');
  await work(record.id);
  await signInAs(company, 'car-owner');
  const again = work(record.id);
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  pressAlert('Xeyr');
  await again;
  expect(record[part]).toHaveLength(before + 2);
});

test('a paper that never arrived is not taken for the one that a colleague has sent', async () => {
  const car = carIn('customs');
  Object.assign(car, { papers: {}, files: [] });
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method !== 'POST') return fetch(request);
    Object.assign(car, { papers: { invoice: 'x' }, files: [{ id: 'invoice', kind: 'document' }] });
    throw new Error('no answer');
  };
  await expect(uploadVehicleFile(car.id, PHOTO, 'document', 'customs_declaration')).rejects.toThrow();
});

test('what was moved on, decided or deleted without an answer is told as done', async () => {
  const [car, drive] = [carIn('purchased'), t().avtoDrives[0]];
  const [open, paid, credit] = [dealIn('draft'), dealIn('paid'), dealIn('deposit')];
  const planned = credit.payments.find((one: Row) => one.status === 'planned');
  const [asked] = await fetchApprovals();
  const steps: [work: () => Promise<unknown>, isDone: () => boolean][] = [
    [() => moveStage(car.id, 'to_port'), () => car.stage === 'to_port'],
    [() => leadStage(t().avtoLeads[0].id, 'lost', 'price'), () => t().avtoLeads[0].lost_reason === 'price'],
    [() => testDriveAction(drive.id, 'cancel', {}), () => drive.status === 'cancelled'],
    [() => decideApproval(asked.id, false, 'Az'), () => t().avtoApprovals.some((one) => one.decision_note === 'Az')],
    [() => paymentReceived(credit.id, planned.id), () => planned.status === 'received'],
    [() => deliverDeal(paid.id), () => paid.status === 'delivered'],
    [() => cancelDeal(open.id, 'Fikrini dəyişdi', false), () => open.status === 'cancelled'],
  ];
  for (const [work, isDone] of steps) {
    company.faults.next({ kind: 'drop', match: 'POST /avto' });
    await work();
    expect(isDone()).toBe(true);
  }
  await addDealPayment(credit.id, { ...PAYMENT, received: false });
  company.faults.next({ kind: 'drop', match: 'DELETE /avto' });
  await deleteDealPayment(credit.id, credit.payments.at(-1).id);
  expect(credit.payments).not.toContainEqual(expect.objectContaining({ kind: 'card' }));
});

test('a refused decision stands: a colleague was quicker', async () => {
  const [asked] = await fetchApprovals();
  Object.assign(t().avtoApprovals.find((one) => one.id === asked.id) as Row, { status: 'approved' });
  await expect(decideApproval(asked.id, true)).rejects.toThrow(/qərar/i);
});

test('no money is taken for a car that was scrapped or is reserved for somebody else', async () => {
  const [scrapped, reserved] = [dealIn('draft'), dealIn('draft', 1)];
  const why = { reason: 'Yanıb', final_km: null, buy_price: null, buy_paid_account: null };
  await startScrap(scrapped.vehicle_id, why);
  const other = await createDeal({
    ...{ ...DEAL, vehicle_id: reserved.vehicle_id, warranty_months: null, warranty_km: null, approval_note: null },
  });
  await takeDeposit(other.id, '500', 'cash');
  for (const { id, price: amount } of [scrapped, reserved]) {
    await expect(addDealPayment(id, { ...PAYMENT, amount })).rejects.toThrow();
  }
  await addDealPayment(other.id, PAYMENT);
});

test('a used part that is sold leaves the list of used parts', async () => {
  const [{ id: product_id }] = (await fetchUsedParts()).rows;
  const lines = [{ product_id, qty: '1' }];
  await counterSale({ id: 'sale', customer_id: null, payment: 'cash', lines });
  expect((await fetchUsedParts()).rows.map(({ id }) => id)).not.toContain(product_id);
});

test('searches name only what is asked for', async () => {
  const paths: string[] = [];
  const { fetch } = company;
  company.fetch = (request) => {
    paths.push(request.url.replace(/^.*\/avto/, ''));
    return fetch(request);
  };
  await fetchVehicles({ q: '  ', stages: [] });
  await fetchVehicles({ q: ' k4 qara ', stages: ['prep', 'for_sale'] });
  await fetchLeads({ q: ' ', mine: false });
  await fetchLeads({ stages: ['won', 'lost'], mine: true });
  await fetchDeals({ statuses: [] });
  expect(paths).toEqual([
    '/vehicles',
    '/vehicles?q=k4+qara&stage=prep&stage=for_sale',
    '/leads',
    '/leads?stage=won&stage=lost&mine=true',
    '/deals',
  ]);
});

test('a refusal says what a car still lacks', async () => {
  const car = carIn('prep');
  Object.assign(car, { papers: { title: 'x', customs_declaration: 'x' }, files: [], list_price: '9000' });
  const text = await moveStage(car.id, 'for_sale').catch(avtoErr);
  expect(text).toBe('Avto satışa hazır deyil: çatmır: Texniki baxış, şəkil yoxdur');
});
