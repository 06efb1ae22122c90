import { partId } from 'demo/avto/exampleParts';
import { bayId } from 'demo/avto/workshopLists';
import type { Company } from 'demo/company';
import { at, type Row } from 'demo/kit';
import { startAs } from 'demo/user';
import { pressedIn } from '@/core/sendOnce';
import { initI18n } from '@/i18n/i18n';
import { addPartLink, addPartNumber, createPurchaseOrders, savePart, searchParts, setBin } from './parts';
import { usePartsBasket } from './partsBasket';
import { addJobNorm, deleteJobNorm, fetchJobTypes, saveBay, saveJobType } from './serviceLists';
import * as orders from './serviceOrders';
import * as plan from './servicePlan';

beforeAll(() => initI18n());

let company: Company;
const order = (no: string) => company.tables.workOrders.find((one) => one.wo_no === `NR-${no}`)!;
beforeEach(async () => {
  company = await startAs('workshop-head');
});

const job = {
  job_type_id: null,
  name: 'Qapı kilidi',
  norm_hours: '1.5',
  mechanic_id: null,
  urgency: 'normal',
} as const;
const booking: plan.AvtoBooking = {
  ...{ bay_id: null, starts_at: at(3, '10:00'), ends_at: at(3, '11:00'), vehicle_id: null, customer_id: null },
  ...{ name: 'Rəna', phone: null, plate: null, service_text: 'Yağ', reminder_id: null },
  source: 'phone',
};
const reception: orders.AvtoReceptionRequest = {
  ...{ vehicle_id: null, vin: 'TRZA4C2E799999999', make: 'Tufan', model: 'T5', year: 2020, plate: null },
  ...{ customer_id: null, customer_name: 'Rəna Əliyeva', customer_phone: '+994501112233', booking_id: null },
  ...{ mileage_km: 500, fuel_pct: 50, items_left: null, spare_wheel: true, keys_count: 1, promised_at: null },
  ...{ complaint: 'Səs', damages: [], bay_id: null, planned_start: null, job_type_ids: [] },
  kind: 'customer',
  source: 'walk_in',
  contact_channel: 'call',
};
const bay = { name: 'Lift 9', kind: 'lift', sort: 9, active: true } as const;
const type = {
  name: 'Fara',
  category: null,
  norm_hours: '1',
  rate: null,
  every_km: null,
  every_months: null,
  active: true,
};
const part = {
  ...{ name: 'Qapı kilidi', part_brand: null, part_kind: null, unit: 'pcs', barcode: null, sale_price: '20' },
  ...{ service_price: null, wholesale_price: null, min_qty: null, max_qty: null, preferred_supplier_id: null },
  ...{ note: null, cost_price: null, numbers: [], fitment: [] },
};
const number = { number: 'X-1', kind: 'cross', brand: null } as const;

let estimateSent = '';
/** What is written, and how often it is there afterwards. */
const WRITES: [string, () => Promise<unknown>, () => number][] = [
  [
    'a reception',
    () => orders.createReception({ car: 'TRZA4C2E799999999', body: reception }),
    () => company.tables.workOrders.filter((one) => one.complaint === 'Səs').length,
  ],
  ['a stage', () => orders.moveOrder(order('2408').id, 'in_work'), () => Number(order('2408').stage === 'in_work')],
  [
    'an estimate sent again',
    () => {
      estimateSent = order('2407').approval_sent_at;
      return orders.sendEstimate(order('2407') as never);
    },
    () => Number(order('2407').approval_sent_at > estimateSent),
  ],
  [
    'a job',
    () => orders.addJob({ order: order('2404').id, called: job.name, body: job }),
    () => order('2404').jobs.filter((one: Row) => one.name === job.name).length,
  ],
  [
    'a part',
    () =>
      orders.addPart({
        order: order('2404').id,
        called: company.tables.products.find((one) => one.id === partId(0))!.name_az,
        body: { product_id: partId(0), qty: '2' },
      }),
    () => order('2404').parts.filter((one: Row) => one.product_id === partId(0)).length,
  ],
  [
    'the issue of a part',
    () => orders.issuePart(order('2407').id, order('2407').parts[0] as never),
    () => Number(order('2407').parts[0].issued_qty) / 5,
  ],
  [
    'a booking',
    () => plan.createBooking(booking),
    () => company.tables.avtoBookings.filter((one) => one.name === 'Rəna').length,
  ],
  [
    'a move to another bay',
    () => plan.scheduleOrder(order('2408').id, { bay_id: bayId('wash'), planned_start: at(4, '09:00') }),
    () => Number(order('2408').bay_id === bayId('wash')),
  ],
  [
    'a reminder',
    () => plan.reminderSent(company.tables.avtoReminders[0] as never, 'sms'),
    () => Number(company.tables.avtoReminders[0].sent_channel === 'sms'),
  ],
  ['a bay', () => saveBay(null, bay), () => company.tables.bays.filter((one) => one.name === bay.name).length],
  [
    'a job type',
    () => saveJobType(null, type),
    () => company.tables.jobTypes.filter((one) => one.name === type.name).length,
  ],
  [
    'a new part',
    () => savePart(null, part),
    () => company.tables.products.filter((one) => one.name_az === part.name).length,
  ],
  [
    'a number of a part',
    () => addPartNumber(partId(1), number),
    () => company.tables.avtoParts[1].numbers.filter((one: Row) => one.number === 'X-1').length,
  ],
  [
    'a bin',
    () => setBin(partId(1), company.tables.locations[0].id, 'Z-1'),
    () => Number(Object.values(company.tables.avtoParts[1].bins)[0] === 'Z-1'),
  ],
  ['a link', () => addPartLink(partId(1), partId(2), 'analogue'), () => company.tables.avtoParts[1].analogues.length],
  [
    'draft orders',
    () =>
      createPurchaseOrders([
        { product_id: partId(1), qty: '3', supplier_id: company.tables.suppliers[4].id, unit_cost: '5' },
      ]),
    () => company.tables.purchaseOrders.filter((one) => one.lines[0]?.product_id === partId(1)).length,
  ],
];
test.each(WRITES)('%s whose answer was lost is found, and written once', async (_, write, count) => {
  company.faults.next({ kind: 'drop', match: ['POST', 'PATCH', 'PUT'] });
  await write();
  expect(count()).toBe(1);
});

test("a colleague's photo stays when another one is put to the same damage", async () => {
  const { id, reception: act } = order('2404');
  for (const _ of ['sent', 'sent again']) await orders.addDamagePhoto({ order: id, n: 1, photo: 'mine' });
  expect(act.damages[0].photo_ids).toEqual([expect.any(String), 'mine']);
});

test('norms are added and taken away', async () => {
  const [{ id }] = await fetchJobTypes();
  await addJobNorm({ type: id, body: { make: 'Kəpəz', model: null, norm_hours: '0.9' } });
  const [{ norms }] = await fetchJobTypes();
  expect(norms).toMatchObject([{ make: 'Kəpəz', norm_hours: '0.9' }]);
  await deleteJobNorm({ id: norms[0].id, type: id });
  expect((await fetchJobTypes())[0].norms).toEqual([]);
});

test('the lists are asked as the server knows them', async () => {
  const asked: string[] = [];
  const { fetch } = globalThis;
  globalThis.fetch = (url, init) => {
    asked.push(String(url).split('/avto/')[1]);
    return fetch(url, init);
  };
  await orders.fetchOrders({ q: ' ' });
  await orders.fetchOrders({ q: 'a b', stages: ['in_work', 'paused'] });
  await orders.lookupCars('10 A/B+');
  await plan.fetchReminders();
  await plan.fetchReminders('all', 0);
  await searchParts({ q: ' ' });
  await searchParts({ q: 'ön bənd', with_analogues: false });
  globalThis.fetch = fetch;
  expect(asked).toEqual([
    'service/orders',
    'service/orders?q=a+b&stage=in_work&stage=paused',
    'service/lookup?q=10%20A%2FB%2B',
    'service/reminders?status=open',
    'service/reminders?status=all&within_days=0',
    'parts?limit=80',
    'parts?q=%C3%B6n+b%C9%99nd&with_analogues=false&limit=80',
  ]);
});

test('the basket adds up what is added twice, and never holds less than one', async () => {
  const [part, other] = (await searchParts()).rows;
  const { add, setQty, remove } = usePartsBasket.getState();
  const lines = () => usePartsBasket.getState().lines.map(({ part: { id }, qty }) => [id, qty]);
  add(part);
  add({ ...part, name: 'Başqa' });
  add(other, 3);
  setQty(other.id, 0);
  setQty('nobody', 5);
  remove('nobody');
  expect(lines()).toEqual([
    [part.id, 2],
    [other.id, 1],
  ]);
  expect(usePartsBasket.getState().lines[0].part.name).toBe(part.name);
});

test('a new part whose answer was lost gets the name and number that were typed afterwards', async () => {
  const form = {};
  const save = (change: object) => pressedIn(form, () => savePart(null, { ...part, ...change }));
  company.faults.next({ kind: 'drop', match: 'POST /avto/parts' });
  company.faults.next({ kind: 'delay', ms: 0, match: 'GET /avto/parts' }); // the look before it
  company.faults.next({ kind: 'dead', match: 'GET /avto/parts' }); // and the one after it
  await expect(save({ numbers: [{ ...number, number: 'X-2' }] })).rejects.toThrow();
  await save({ name: 'Yeni ad', numbers: [number] });
  const made = company.tables.products.filter(({ name_az }) => [part.name, 'Yeni ad'].includes(name_az));
  expect(made).toHaveLength(1);
  expect(company.tables.avtoParts.find(({ id }) => id === made[0].id)?.numbers).toMatchObject([number]); // not X-2
});

test('an analogue is not taken for the replacement that it was to become', async () => {
  const [id, other] = [partId(1), partId(2)];
  await addPartLink(id, other, 'analogue');
  company.faults.next({ kind: 'dead', match: 'POST /avto/parts' });
  await expect(addPartLink(id, other, 'supersession')).rejects.toThrow();
});
