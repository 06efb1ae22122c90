import type { Company } from '../company';
import { dayOf, type Row } from '../kit';
import { isOpen, operationsOf } from './orders';

// When operations take place: all times here are milliseconds.

type Tables = Company['tables'];
const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000];
const iso = (at: number) => new Date(at).toISOString();
const midnight = (at: number) => Date.parse(`${dayOf(iso(at))}T00:00:00+04:00`);

/** How many hours a work centre works on the day of a moment. */
export function hoursOn(center: Row, at: number) {
  const weekday = (new Date(midnight(at) + 4 * HOUR).getUTCDay() + 6) % 7;
  return center.working_days[weekday] === '1' ? center.shifts_per_day * Number(center.hours_per_shift) : 0;
}
/** The first working moment from then on. */
function workingFrom(center: Row, at: number): number {
  for (let day = midnight(at) - DAY; day < at + 15 * DAY; day += DAY) {
    const start = day + center.shift_start_hour * HOUR;
    const end = start + hoursOn(center, day) * HOUR;
    if (end > at && end > start) return Math.max(start, at);
  }
  return at;
}

/** Maintenance that keeps a work centre from working. */
export const blocked = ({ maintenance }: Tables) =>
  maintenance.filter(
    (one) =>
      one.work_center_id && one.planned_start && one.planned_end && ['planned', 'in_progress'].includes(one.status),
  );
export const meets = (row: Row, from: number, to: number) =>
  Date.parse(row.planned_start) < to && Date.parse(row.planned_end) > from;

const length = (operation: Row) => Math.max(1, Math.round(Number(operation.planned_minutes))) * MINUTE;

/** Puts an operation to a time, and its order with it. */
export function put(tables: Tables, operation: Row, start: number) {
  Object.assign(operation, { planned_start: iso(start), planned_end: iso(start + length(operation)) });
  const order = tables.productionOrders.find((one) => one.id === operation.po_id);
  const placed = order ? operationsOf(tables, order).filter((one) => one.planned_start) : [];
  const times = placed.flatMap((one) => [one.planned_start, one.planned_end]).sort();
  if (order) Object.assign(order, { planned_start: times[0], planned_end: times.at(-1) });
}

/** The first moment from then on at which the work centre has room for it. */
function free(tables: Tables, operation: Row, from: number): number {
  const center = tables.workCenters.find((one) => one.id === operation.work_center_id);
  if (!center) return from;
  const here = (row: Row) => row !== operation && row.work_center_id === center.id && row.planned_start;
  const others = tables.productionSteps.filter((row) => here(row) && !['done', 'cancelled'].includes(row.status));
  const stops = blocked(tables).filter(here);
  let at = workingFrom(center, from);
  for (let tries = 0; tries < 200; tries++) {
    const end = at + length(operation);
    const [busy, stopped] = [others, stops].map((rows) => rows.filter((row) => meets(row, at, end)));
    if (busy.length < center.capacity && stopped.length === 0) return at;
    const ends = (stopped.length > 0 ? stopped : busy).map((row) => Date.parse(row.planned_end));
    at = workingFrom(center, Math.min(...ends));
  }
  return at;
}

const WAITING = ['pending', 'ready'];
/** The next quarter of an hour. */
export const soon = () => Math.ceil(Date.now() / (15 * MINUTE)) * 15 * MINUTE;
/** Places what has not begun of an order where there is room, from then on. */
export function place(tables: Tables, order: Row, start: number) {
  const all = operationsOf(tables, order);
  const waiting = all.filter((one) => WAITING.includes(one.status));
  const begun = all.filter((one) => !waiting.includes(one) && one.planned_end);
  for (const one of waiting) Object.assign(one, { planned_start: null, planned_end: null });
  let from = Math.max(start, ...begun.map((one) => Date.parse(one.planned_end)));
  for (const one of waiting) {
    put(tables, one, free(tables, one, from));
    from = Date.parse(one.planned_end);
  }
}
/** Places the operations of all open orders anew, the urgent ones first. Gives how many orders got a place. */
export function planAll(tables: Tables): number {
  const now = soon();
  const orders = tables.productionOrders
    .filter((order) => isOpen(order) && operationsOf(tables, order).some((one) => WAITING.includes(one.status)))
    .sort((a, b) => a.priority - b.priority || (a.due_date ?? '9').localeCompare(b.due_date ?? '9'));
  const waiting = orders.map((order) => operationsOf(tables, order).filter((one) => WAITING.includes(one.status)));
  for (const one of waiting.flat()) Object.assign(one, { planned_start: null, planned_end: null });
  for (const order of orders) place(tables, order, now);
  return orders.length;
}

/** Moves an operation; those after it give way. */
export function move(tables: Tables, operation: Row, start: number) {
  put(tables, operation, start);
  let from = Date.parse(operation.planned_end);
  for (const next of operationsOf(tables, { id: operation.po_id })) {
    if (next.seq <= operation.seq || !WAITING.includes(next.status) || !next.planned_start) continue;
    if (Date.parse(next.planned_start) < from) put(tables, next, from);
    from = Date.parse(next.planned_end);
  }
}
