import type { Company } from '../company';
import { type Ctx, day, dayOf, dec, find, now, type Row, refuse, round2, sum, uuid } from '../kit';
import { PEOPLE } from '../people';

// One table of work orders serves the plan, the lists, the mechanic's day, the cards and the cars in the customers' portal:
// `tables.workOrders`. A job's time is the sum of its `runs`; nothing else counts it.

type Tables = Company['tables'];

const USUAL_RATE = 40;
export const CHECKLIST = [
  'Mühərrik yağı',
  'Ön əyləc bəndləri',
  'Arxa əyləc bəndləri',
  'Təkərlər',
  'Akkumulyator',
  'İşıqlar',
];

const settingsOf = (tables: Tables): Row['x'] => tables.avtoSettings?.[0] ?? {};
export const checklistOf = (tables: Tables): string[] => settingsOf(tables).inspection_template ?? CHECKLIST;

export const isClosed = (order: Row) => ['delivered', 'cancelled'].includes(order.stage);
export const mustBeOpen = (order: Row) => {
  if (isClosed(order)) refuse(409, 'order_closed', 'Naryad bağlanıb.');
};
export const mechanics = () => PEOPLE.filter((one) => one.perms.includes('avto.mechanic'));
const nameOf = (id: string | null) => PEOPLE.find((one) => one.id === id)?.name ?? null;

export const carOf = (tables: Tables, id: string | null): Row | null => {
  const car = tables.avtoCars.find((one) => one.id === id);
  if (!car) return null;
  const { vin, make, model, year, plate } = car;
  return { id: car.id, vin, make, model, year, plate };
};

// ---------------------------------------------------------------- time

type Run = { from: string; to: string | null; by: string | null };
const lasted = ({ from, to }: Run, since = '') =>
  Math.max(0, Date.parse(to ?? now()) - Date.parse(since > from ? since : from)) / 1000;
export const secondsOf = (runs: readonly Run[]) => Math.floor(sum(runs, (run) => lasted(run)));
/** What a mechanic's timers ran today. */
export const workedToday = ({ workOrders }: Tables, mechanic: string) => {
  const midnight = new Date(`${day()}T00:00:00+04:00`).toISOString();
  const runs = workOrders.flatMap((order) => order.jobs).flatMap((job: Row): Run[] => job.runs);
  const today = runs.filter(({ by, to }) => by === mechanic && (!to || dayOf(to) === day()));
  return Math.floor(sum(today, (run) => lasted(run, midnight)));
};
const openRun = (job: Row) => job.runs.find((run: Run) => run.to === null);
const stop = (job: Row, at: string, status: string) => {
  const run = openRun(job);
  if (run) run.to = at > run.from ? at : run.from;
  job.work_status = status;
};

const ALLOWED: Record<string, string[]> = {
  start: ['queued', 'paused', 'waiting_parts'],
  pause: ['running'],
  finish: ['running', 'paused'],
};
/** Runs one timer a mechanic. `at` is when he pressed, which may be long ago. */
export function timer(tables: Tables, order: Row, job: Row, action: string, at: string) {
  mustBeOpen(order);
  if (!ALLOWED[action]?.includes(job.work_status)) refuse(409, 'job_state', 'İşin vəziyyəti buna imkan vermir.');
  if (action !== 'start') return stop(job, at, action === 'pause' ? 'paused' : 'done');
  if (job.approval !== 'approved') refuse(409, 'job_not_approved', 'Müştəri bu işi hələ təsdiqləməyib.');
  for (const other of tables.workOrders.flatMap((one) => one.jobs as Row[])) {
    if (other.mechanic_id === job.mechanic_id && other.work_status === 'running') stop(other, at, 'paused');
  }
  job.runs.push({ from: at, to: null, by: job.mechanic_id });
  job.work_status = 'running';
  if (order.stage !== 'ready') order.stage = 'in_work';
}
/** When a write was made on the phone; never later than now. */
export const madeAt = (c: Ctx) => {
  const captured = c.req.header('X-Captured-At');
  return captured && captured < now() ? new Date(captured).toISOString() : now();
};

// ---------------------------------------------------------------- what an order looks like

const amountOf = (job: Row) => round2(Number(job.norm_hours) * Number(job.rate));
export function showJob(job: Row) {
  const { runs, rate: _, job_type_id: __, ...shown } = job;
  return {
    ...shown,
    amount: dec(amountOf(job)),
    mechanic_name: nameOf(job.mechanic_id),
    running_since: openRun(job)?.from ?? null,
    actual_seconds: secondsOf(runs),
  };
}
export function totalsOf(order: Row) {
  const labour = sum(
    order.jobs.filter((job: Row) => job.approval !== 'declined'),
    amountOf,
  );
  const parts = sum(order.parts, (line: Row) => Number(line.qty) * Number(line.unit_price));
  return { labour: dec(labour), parts: dec(parts), total: dec(labour + parts) };
}
const bayName = ({ bays }: Tables, id: string | null) => bays.find((bay) => bay.id === id)?.name ?? null;
export const visitsOf = ({ workOrders }: Tables, car: string | null) =>
  workOrders.filter((order) => car && order.vehicle_id === car && order.stage === 'delivered').length;

export function showOrder(tables: Tables, order: Row) {
  const { id, wo_no, stage, kind, customer, mileage_km, planned_start, complaint, comeback } = order;
  const { approval_path, approval_sent_at, approved_at, parts, inspection, reception } = order;
  return {
    ...{ id, wo_no, stage, kind, customer, mileage_km, planned_start, complaint, comeback },
    ...{ approval_path, approval_sent_at, approved_at, parts, inspection, reception },
    vehicle: carOf(tables, order.vehicle_id),
    bay_name: bayName(tables, order.bay_id),
    previous_visits: visitsOf(tables, order.vehicle_id) - (stage === 'delivered' ? 1 : 0),
    jobs: order.jobs.map(showJob),
    totals: totalsOf(order),
  };
}
export function showOrderRow(tables: Tables, order: Row) {
  const { id, wo_no, stage, kind, planned_start, comeback, jobs } = order;
  return {
    ...{ id, wo_no, stage, kind, planned_start, comeback },
    vehicle: carOf(tables, order.vehicle_id),
    customer_name: order.customer?.name ?? null,
    bay_name: bayName(tables, order.bay_id),
    jobs_done: jobs.filter((job: Row) => job.work_status === 'done').length,
    jobs_total: jobs.length,
    norm_hours: dec(sum(jobs, (job: Row) => job.norm_hours)),
    approval_pending: jobs.some((job: Row) => job.approval === 'pending'),
  };
}

// ---------------------------------------------------------------- making them

/** A job of one of the types, or a free one. What a customer pays for waits for his approval. */
export function newJob(tables: Tables, order: Row, asked: Record<string, any>): Row {
  const type = asked.job_type_id ? find(tables.jobTypes, asked.job_type_id) : null;
  const car = carOf(tables, order.vehicle_id);
  const norms: Row[] = type?.norms ?? [];
  const norm =
    norms.find((one) => one.make === car?.make && one.model === car?.model) ??
    norms.find((one) => one.make === car?.make && !one.model);
  return {
    id: crypto.randomUUID(),
    job_type_id: type?.id ?? null,
    name: type?.name ?? asked.name,
    norm_hours: dec(norm?.norm_hours ?? type?.norm_hours ?? asked.norm_hours ?? 0),
    rate: type?.rate ?? settingsOf(tables).default_labour_rate ?? USUAL_RATE,
    mechanic_id: asked.mechanic_id ?? null,
    approval: order.kind === 'customer' ? 'pending' : 'approved',
    urgency: asked.urgency ?? 'normal',
    comeback: tables.workOrders.some(
      (one) =>
        one.stage === 'delivered' &&
        one.vehicle_id === order.vehicle_id &&
        one.delivered_at > new Date(Date.now() - 30 * 86_400_000).toISOString() &&
        one.jobs.some((job: Row) => type && job.job_type_id === type.id),
    ),
    work_status: 'queued',
    runs: [],
  };
}

export function newWorkOrder(tables: Tables, asked: Record<string, any>): Row {
  const numbers = tables.workOrders.map((one) => Number(one.wo_no.split('-')[1]));
  const wo_no = `NR-${Math.max(2400, ...numbers) + 1}`;
  const order: Row = {
    id: uuid(`work order ${wo_no}`),
    wo_no,
    stage: 'received',
    kind: 'customer',
    vehicle_id: null,
    customer: null,
    mileage_km: null,
    bay_id: null,
    planned_start: null,
    complaint: null,
    comeback: false,
    approval_path: null,
    approval_sent_at: null,
    approved_at: null,
    created_at: now(),
    delivered_at: null,
    jobs: [],
    parts: [],
    inspection: checklistOf(tables).map((item, i) => ({
      id: uuid(`inspection ${wo_no} ${i}`),
      ...{ item, status: 'none', value: null, photo_ids: [] },
    })),
    reception: null,
    ...asked,
  };
  tables.workOrders.unshift(order);
  return order;
}

/** A part of an order, of which nothing is issued yet. */
export function partLine(
  { products }: Tables,
  product_id: string,
  qty: string | number,
  note: string | null = null,
): Row {
  const product = find(products, product_id);
  return {
    id: uuid(`part line ${crypto.randomUUID()}`),
    product_id,
    name: product.name_az,
    qty: dec(qty, 3),
    issued_qty: '0.000',
    unit_price: dec(product.sale_price),
    note,
  };
}

/** The parts of open orders that are not issued yet. */
export const reservedOf = ({ workOrders }: Tables, product: string) =>
  sum(
    workOrders.filter((order) => !isClosed(order)).flatMap((order) => order.parts as Row[]),
    (line) => (line.product_id === product ? Number(line.qty) - Number(line.issued_qty) : 0),
  );
