/*
 * Fills the workshop's demo tables. Customer cars go in first, because the work orders, bookings
 * and reminders all point back to them by ids derived from a car's index. Each work order then
 * starts in `order`, which has `newWorkOrder` and `newJob` build the records and fills in a stage,
 * approvals and timer runs to match; `part` and `sign` add to the order that it returns. Times are
 * counted from the moment of the call, so the story looks equally fresh whenever it is told.
 */
import type { Company } from '../company';
import { at, day, dec, now, past, type Row, uuid } from '../kit';
import { partId } from './exampleParts';
import { mechanics, newJob, newWorkOrder, partLine } from './workOrders';
import { bayId, typeId } from './workshopLists';

// make | model | year | plate | km | the number of the customer who owns it; the first one orders through the portal
const CARS: [string, string, number, string | null, number | null, number | null][] = [
  ['Tufan', 'T7 Cross', 2021, '10-AB-417', 87_250, 0],
  ['Tufan', 'T5', 2018, '99-KM-208', 142_900, 0],
  ['Şimşək', 'Express', 2016, '77-FF-031', 263_400, 0],
  ['Kəpəz', 'K4', 2020, '90-RT-552', 61_480, 3],
  ['Kəpəz', 'K2', 2012, '10-CC-909', 198_000, 5],
  ['Şimşək', 'S300', 2023, '99-ZZ-117', 15_030, 8],
  ['Tufan', 'T5', 2019, '50-OP-640', 74_800, 11],
  ['Kəpəz', 'K4', 2022, null, null, null],
  ['Tufan', 'T7 Cross', 2017, '10-LL-325', 121_000, 14],
  ['Şimşək', 'Express', 2019, '77-TA-880', 156_700, 17],
];
/**
 * The id depends on the index alone, so `order`, bookings and reminders can find a car again
 * without holding its row. Reordering CARS therefore moves every story to another car.
 */
export const carId = (i: number) => uuid(`customer car ${i}`);
/**
 * Comes to 17 characters: 3 + 1 + 5 + 8 digits. Index 1 gives TRZB4C2E781104732. The number grows
 * by the same step for each car, so no two are alike.
 */
const vinOf = (i: number) => `TRZ${['A', 'B', 'C'][i % 3]}4C2E7${String(81_000_003 + i * 104_729)}`;

type Asked = Record<string, any>;
/**
 * The mechanic is an index into `mechanics()`, with null for a job nobody has yet. `more` may
 * carry `hours` for the timer; its other fields overwrite those of the finished job.
 */
type Job = [type: string, mechanic: number | null, status?: string, more?: Asked];

/** The workshop's story: cars of customers, work orders in all stages, bookings and reminders. */
export function tellWorkshop({ tables }: Company) {
  const { customers } = tables;
  const staff = mechanics();
  tables.avtoCars.push(
    ...CARS.map(([make, model, year, plate, mileage_km, who], i): Row => {
      // The modulo keeps the index within the customer list, however short that is. A null owner
      // passes on to `order`, which then writes a null customer.
      const owner = who === null ? null : customers[who % customers.length];
      return {
        ...{ id: carId(i), origin: 'customer', vin: vinOf(i), make, model, year, plate, mileage_km },
        ...{
          colour: ['Ağ', 'Qara', 'Gümüşü'][i % 3],
          engine: i % 4 ? '1.6' : '2.0',
          stage: 'customer',
          stock_no: null,
        },
        ...{ warranty_until: year > 2020 ? day(300) : day(-400), warranty_km: 100_000 },
        owner: owner && { id: owner.id, name: owner.name, phone: i === 6 ? null : owner.phone },
      };
    }),
  );

  const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
  /** The runs that a job's status tells of: begun so many hours and days ago, and worked on for two thirds of the hours. */
  const runsOf = (status: string, by: string | null, hours: number, days: number) => {
    // A queued job has not been started, so it has no run. The other statuses get exactly one.
    if (status === 'queued') return [];
    // Hours before now at which work stopped. With 3 hours and 0 days the run begins 3 hours ago
    // and ends 1 hour ago, which leaves 2 hours worked.
    const end = days * 24 + hours / 3;
    // An open end is what marks a run as still going, so only a running job gets null here.
    return [{ from: hoursAgo(days * 24 + hours), to: status === 'running' ? null : hoursAgo(end), by }];
  };
  function order(car: number, stage: string, jobs: Job[], more: Asked = {}) {
    // The car must already be in the table: the `!` only quiets the compiler, and taking fields
    // from undefined would throw.
    const { id: vehicle_id, owner, mileage_km } = tables.avtoCars.find((one) => one.id === carId(car))!;
    // `days` sets the dates and is kept off the order itself. Negative values lie in the past.
    const { days = 0, ...fields } = more;
    // The caller's fields are spread last and win over the defaults. That is how the first order
    // for car 0 gets 84 100 km while the car itself now shows 87 250.
    const made = newWorkOrder(tables, {
      ...{ stage, vehicle_id, mileage_km, customer: owner && { name: owner.name, phone: owner.phone } },
      created_at: past(days, '09:10'),
      reception: act(car),
      ...fields,
    });
    for (const [type, who, status = 'queued', { hours = 1.5, ...change } = {}] of jobs) {
      const job = newJob(tables, made, {
        job_type_id: typeId(type),
        mechanic_id: who === null ? null : staff[who]?.id,
      });
      // Up to the approval stage a job keeps the approval that `newJob` gave it. In any other
      // stage it counts as approved, unless the job's own fields say otherwise.
      const approval = ['received', 'diagnosis', 'approval'].includes(stage) ? job.approval : 'approved';
      // Turns the offset into days ago: -20 becomes 20, and an order made today stays at 0.
      const runs = runsOf(status, job.mechanic_id, hours, Math.max(0, -days));
      // The job's own fields come after the derived ones so that they can overrule them, while the
      // id comes last and can't be replaced. It is built from order number and job type, so one
      // order must not list the same type twice.
      made.jobs.push({ ...job, approval, work_status: status, runs, ...change, id: uuid(`job ${made.wo_no} ${type}`) });
    }
    return made;
  }
  // The state of the car at reception, varied by its index so that the orders differ: car 1 has 50
  // % fuel, 2 keys and no damage. `order` reads this constant, so the first call of `order` has to
  // stay below it.
  const act = (car: number) => ({
    ...{ fuel_pct: [25, 50, 75, 100][car % 4], spare_wheel: car % 3 > 0, keys_count: 1 + (car % 2) },
    ...{ contact_channel: ['whatsapp', 'call', 'sms'][car % 3], promised_at: at(1, '18:00') },
    items_left: car % 4 === 1 ? 'Uşaq oturacağı, sənədlər' : null,
    damages:
      car % 2
        ? []
        : [
            { n: 1, x: 22.5, y: 31, note: 'Cızıq', photo_ids: [uuid('avto photo')] },
            { n: 2, x: 81, y: 64.5, note: '' },
          ],
    ...{ signed_name: null as string | null, signed_at: null as string | null, signature_id: null as string | null },
  });
  // Changes the order's reception in place and dates the signature to the moment the order was
  // created.
  const sign = (made: Row, name: string) =>
    Object.assign(made.reception, {
      signed_name: name,
      signed_at: made.created_at,
      signature_id: uuid('avto signature'),
    });
  // `i` is the index that `partId` takes. Where `issued` is below `qty`, the line still waits for
  // the rest, as with the second part of the order in work: 2 asked for, 1 issued.
  const part = (made: Row, i: number, qty: number, issued = 0, note: string | null = null) =>
    made.parts.push({
      ...partLine(tables, partId(i), qty, note),
      ...{ id: uuid(`part ${made.wo_no} ${i}`), issued_qty: dec(issued, 3) },
    });

  const old = order(
    0,
    'delivered',
    [
      ['brakes', 0, 'done'],
      ['oil', 0, 'done'],
    ],
    { days: -20, mileage_km: 84_100 },
  );
  Object.assign(old, { delivered_at: past(-19, '17:20'), approved_at: past(-20, '11:00') });
  part(old, 0, 4, 4);
  const older = order(1, 'delivered', [['belt', 1, 'done', { hours: 8 }]], { days: -140, kind: 'warranty' });
  older.delivered_at = past(-138, '12:00');
  order(4, 'cancelled', [['suspension', null]], { days: -3, complaint: 'Müştəri fikrindən daşındı' });

  // The same car as the first delivered order, now back as a comeback. Its three jobs show a timer
  // that runs, one not yet started and one finished.
  const work = order(
    0,
    'in_work',
    [
      ['brakes', 0, 'running', { hours: 1.4 }],
      ['alignment', 0],
      ['diagnosis', 1, 'done', { hours: 2 }],
    ],
    {
      ...{
        complaint: 'Əyləc basanda səs gəlir',
        comeback: true,
        bay_id: bayId('lift1'),
        planned_start: at(0, '09:00'),
      },
      ...{ approval_path: '/estimate/1', approval_sent_at: past(0, '09:20'), approved_at: past(0, '09:40') },
    },
  );
  sign(work, 'Zaur Əhmədov');
  part(work, 22, 1, 1);
  part(work, 28, 2, 1, 'Sol tərəf də dəyişilsin');
  // The checks are reached by position, so `newWorkOrder` has to supply at least four of them; the
  // third keeps the state it was created with.
  Object.assign(work.inspection[0], { status: 'green' });
  Object.assign(work.inspection[1], { status: 'red', value: '2 mm', photo_ids: [uuid('avto photo')] });
  Object.assign(work.inspection[3], { status: 'yellow', value: 'Qış təkəri, 4 mm' });

  const paused = order(
    3,
    'paused',
    [
      ['suspension', 1, 'paused', { hours: 3 }],
      ['oil', 0],
    ],
    {
      ...{ bay_id: bayId('lift2'), planned_start: at(0, '10:00'), complaint: 'Ön tərəf döyür' },
    },
  );
  sign(paused, 'Könül Ağayeva');
  // Nothing of the part added below has been issued, which fits the stage and the job's status.
  const waits = order(9, 'waiting_parts', [['discs', 1, 'waiting_parts']], {
    ...{ days: -1, bay_id: bayId('wheels'), planned_start: at(0, '11:00') },
  });
  part(waits, 33, 2);
  const asked = order(
    5,
    'approval',
    [
      ['conditioner', null],
      ['oil', 0, 'queued', { urgency: 'recommended' }],
    ],
    {
      ...{ approval_path: '/estimate/2', approval_sent_at: past(0, '08:30') },
      ...{ bay_id: bayId('wheels'), planned_start: at(0, '15:00') },
    },
  );
  part(asked, 1, 5);
  order(6, 'diagnosis', [['diagnosis', 1, 'queued', { urgency: 'urgent' }]], { complaint: 'Lampa yanır' });
  order(
    8,
    'received',
    [
      ['oil', null],
      ['brakes', null],
    ],
    {
      ...{ bay_id: bayId('lift3'), planned_start: at(0, '16:00'), complaint: 'Növbəti texniki xidmət' },
    },
  );
  // The second job is declined although the stage would make it approved: its own `approval` is
  // applied after the derived one.
  const ready = order(
    4,
    'ready',
    [
      ['paint', 1, 'done', { hours: 7 }],
      ['wash', 1, 'done', { approval: 'declined' }],
    ],
    {
      ...{ days: -1, bay_id: bayId('paint'), planned_start: at(0, '09:00'), approved_at: past(-1, '10:00') },
    },
  );
  sign(ready, 'Röya Həsənova');
  // Car 7 has no owner, so this internal order has no customer.
  order(7, 'in_work', [['wash', 0, 'queued']], {
    kind: 'internal',
    bay_id: bayId('wash'),
    planned_start: at(0, '17:00'),
  });
  order(2, 'received', [['belt', 0]], { kind: 'warranty', bay_id: bayId('lift1'), planned_start: at(1, '09:00') });

  // A visit of one hour. `hour` needs two digits to make a valid time, and `more` is spread last
  // so that it replaces the nulls and the usual source. A null bay stays null.
  const booking = (key: string, bay: string | null, n: number, hour: string, more: Asked): Row => {
    const starts_at = at(n, `${hour}:00`);
    const ends_at = new Date(Date.parse(starts_at) + 3_600_000).toISOString();
    return {
      ...{ id: uuid(`avto booking ${key}`), bay_id: bay && bayId(bay), starts_at, ends_at },
      ...{ vehicle_id: null, customer_id: null, reminder_id: null, name: null, phone: null, plate: null },
      ...{ service_text: null, source: 'phone', ...more },
    };
  };
  tables.avtoBookings = [
    booking('a', 'lift1', 0, '14', {
      name: 'Fərid Quliyev',
      phone: '+994502110033',
      plate: '10-DD-070',
      service_text: 'Yağ dəyişimi',
    }),
    booking('b', null, 0, '12', { name: 'Nərmin Tağıyeva', phone: '+994552110044', source: 'whatsapp' }),
    booking('c', 'lift3', 0, '13', { plate: '99-BB-303', service_text: 'Diaqnostika', source: 'online' }),
    booking('d', 'lift2', 1, '10', {
      ...{ vehicle_id: carId(0), customer_id: customers[0].id, name: customers[0].name, phone: customers[0].phone },
      ...{ plate: CARS[0][3], service_text: 'Təkər açılışı', source: 'reminder' },
    }),
  ];

  // The id comes from the car alone, so each car can have one reminder here; a second would share
  // its id. `due` counts days from today and a negative one is overdue.
  const reminder = (car: number, title: string, due: number | null, more: Asked = {}): Row => ({
    ...{ id: uuid(`avto reminder ${car}`), car: carId(car), title, due_date: due === null ? null : day(due) },
    ...{ due_km: null, source: 'job_type', status: 'open', sent_at: null, sent_channel: null, ...more },
  });
  // The distances fit the cars above: car 1 has 142 900 km and is past its 140 000, while car 6 at
  // 74 800 has 1 200 km to go.
  tables.avtoReminders = [
    reminder(1, 'Yağ və filtr dəyişimi', -9, { due_km: 140_000 }),
    reminder(3, 'Texniki baxış', 5, { source: 'inspection' }),
    reminder(5, 'Kondisionerin doldurulması', 26),
    reminder(6, 'Ön əyləc bəndlərinin dəyişimi', 2, { due_km: 76_000 }),
    reminder(8, 'Vaxt kəmərinin dəyişimi', 90, { due_km: 125_000 }),
    reminder(0, 'Yağ və filtr dəyişimi', 12, { due_km: 92_000 }),
    reminder(9, 'Yağ və filtr dəyişimi', 1, { status: 'sent', sent_at: now(), sent_channel: 'whatsapp' }),
  ];
}
